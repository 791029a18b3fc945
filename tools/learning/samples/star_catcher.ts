/** Clones, variables and touching. */
import * as b from '../source/blocks.ts';
import { script } from '../source/script.ts';
import type { ActorSource } from '../source/work.ts';
import { animate, common_zh, game_ending, music, START_BUTTON, title_scene } from './common.ts';
import type { Sample } from './sample.ts';

/**
 * Only x follows the mouse, so y stays at -330, the height that the demo relies on. The two waits
 * compare with "greater than 14" and "less than 1" instead of "equal", so they still pass if a
 * value moves by two between checks. One flash lasts 3 × 0.2 = 0.6 seconds.
 */
const velmora: ActorSource = {
  name: 'Velmora',
  styles: ['velmora_jumping'],
  y: -330,
  scale: 80,
  scripts: [
    script('I follow the mouse to the left and to the right.', b.on_scene(), b.forever(b.set_x(b.mouse_x()))),
    script(
      'Fifteen stars win the game. Can you catch thirty?',
      b.on_scene(),
      b.show_variable('score'),
      b.wait_until(b.greater(b.get('score'), 14)),
      b.broadcast('win'),
    ),
    script(
      'When my lives are gone, the game is lost.',
      b.on_scene(),
      b.show_variable('lives'),
      b.wait_until(b.less(b.get('lives'), 1)),
      b.broadcast('lose'),
    ),
    script(
      'A rock makes me flash.',
      b.on_message('ouch', b.repeat(3, b.set_effect('transparency', 70), b.wait(0.1), b.clear_effects(), b.wait(0.1))),
    ),
    animate(),
  ],
};

/**
 * The clone moves before it shows, or it would be seen for a moment where its original is. Star
 * and rock hold these same block objects, so a change to one in place would change both.
 */
const start_at_the_top = [b.go_to(b.random(-270, 270), 480), b.show()];

/**
 * Falling by 6 from 480, a clone is at exactly -480 after 160 rounds, which is not yet less, so
 * round 161 ends the loop and the last block removes a missed star at no cost. When caught, it
 * must be deleted, or it would score again in each round that it touches Velmora; that block comes
 * last because nothing after it would run for this clone.
 */
const star: ActorSource = {
  name: 'Star',
  styles: ['star'],
  y: 480,
  hidden: true,
  scripts: [
    script('I stay hidden and make clones of myself.', b.on_scene(), b.forever(b.clone(), b.wait(0.8))),
    script(
      'Each clone spins down from the sky. If Velmora catches it, you get a point.',
      b.on_clone(
        ...start_at_the_top,
        b.until(
          b.less(b.y_of(), -480),
          b.change_y(-6),
          b.turn(3),
          b.if_then(b.touching('Velmora'), b.change('score', 1), b.play('coin'), b.clone('Sparkle'), b.delete_clone()),
        ),
        b.delete_clone(),
      ),
    ),
  ],
};

/**
 * Waits before it clones, unlike the star, so the first rock comes 2.1 seconds into the game. At 8
 * a round the fall takes 121 rounds against the star's 161. Deleting the clone on a hit keeps one
 * rock from taking a life in round after round.
 */
const rock: ActorSource = {
  name: 'Rock',
  styles: ['rock'],
  y: 480,
  scale: 80,
  hidden: true,
  scripts: [
    script('Make the wait shorter, and the game gets harder.', b.on_scene(), b.forever(b.wait(2.1), b.clone())),
    script(
      'Rocks fall faster than stars, and each hit costs a life.',
      b.on_clone(
        ...start_at_the_top,
        b.until(
          b.less(b.y_of(), -480),
          b.change_y(-8),
          b.turn(-5),
          b.if_then(b.touching('Velmora'), b.change('lives', -1), b.play('hit'), b.broadcast('ouch'), b.delete_clone()),
        ),
        b.delete_clone(),
      ),
    ),
  ],
};

/**
 * Takes Velmora's place once, before it shows, and does not follow her afterwards. It is gone
 * after 5 × 0.05 = 0.25 seconds.
 */
const sparkle: ActorSource = {
  name: 'Sparkle',
  styles: ['star_burst'],
  hidden: true,
  scripts: [
    script(
      'For each star that is caught, a clone of me sparkles.',
      b.on_clone(b.go_to_actor('Velmora'), b.show(), b.repeat(5, b.wait(0.05), b.next_style()), b.delete_clone()),
    ),
  ],
};

/**
 * Score and lives belong to the work, as several actors read and change them. Their monitors stay
 * hidden until Velmora's scripts show them. The goal of 15 is also written in the hint, in a
 * script note and in their `zh` entries, so change them together.
 */
export const star_catcher: Sample = {
  work: {
    name: 'Star Catcher',
    variables: [
      { name: 'score', value: 0, monitor: { x: -295, y: 400, theme: 'score', hidden: true } },
      { name: 'lives', value: 5, monitor: { x: 175, y: 400, theme: 'HP', hidden: true } },
    ],
    scenes: [
      title_scene({
        text: 'Star Catcher',
        hint: 'Move the mouse to catch 15 stars.\nWatch out for rocks!',
        outline: '#3b2a7a',
        background: 'camping_at_night',
        next: 'Game',
        cast: [
          { name: 'Velmora', styles: ['velmora_jumping'], y: 30, scale: 140, scripts: [animate(b.on_start())] },
          { name: 'Star', styles: ['star'], x: -205, y: 110, scale: 130, direction: 15 },
          { name: 'Sparkle', styles: ['sparkle'], x: 205, y: 90, scripts: [animate(b.on_start())] },
        ],
      }),
      {
        name: 'Game',
        styles: ['camping_at_night'],
        scripts: [music('pixel_adventure')],
        actors: [velmora, star, rock, sparkle, ...game_ending],
      },
    ],
    zh: {
      ...common_zh,
      'Star Catcher': '接住星星',
      'Move the mouse to catch 15 stars.\nWatch out for rocks!': '移动鼠标，接住 15 颗星星。\n小心石头！',
      Star: '星星',
      Rock: '石头',
      Sparkle: '闪光',
      lives: '生命',
      ouch: '哎哟',
      'I follow the mouse to the left and to the right.': '我跟着鼠标左右移动。',
      'Fifteen stars win the game. Can you catch thirty?': '接住 15 颗星星就赢了。你能接住 30 颗吗？',
      'When my lives are gone, the game is lost.': '生命用完，游戏就输了。',
      'A rock makes me flash.': '被石头砸到，我会闪几下。',
      'I stay hidden and make clones of myself.': '我自己藏起来，不停地克隆自己。',
      'Each clone spins down from the sky. If Velmora catches it, you get a point.':
        '每个克隆体都转着圈落下来。维莫拉接住它，你就得一分。',
      'Make the wait shorter, and the game gets harder.': '把等待的时间改短，游戏就会变难。',
      'Rocks fall faster than stars, and each hit costs a life.': '石头比星星落得快，每砸中一次就少一条生命。',
      'For each star that is caught, a clone of me sparkles.': '每接住一颗星星，我的克隆体就闪一下。',
    },
  },
  preview_y: -140,
  banner: { background: 'camping_at_night', hero: 'velmora_feelings_2', thing: 'star' },
  async demo(player) {
    await player.click(START_BUTTON);
    await player.wait(2);
    player.record();
    for (let step = 0; step < 36; step++) {
      // Asked anew in each step, since stars fall, get caught and appear in between.
      const stars = await player.find('Star');
      // Stars at or below Velmora's height of -330 can no longer be caught. Of stars at 300, -100
      // and -400, the last is dropped and -100 is chosen, as it will arrive first.
      const lowest = stars.filter(({ y }) => y > -330).toSorted((one, other) => one.y - other.y)[0];
      // With no star left to choose, `lowest` is undefined and the steering goes to the start
      // button's place instead.
      await player.steer(lowest ?? START_BUTTON, 70);
      await player.wait(0.1);
    }
  },
};
