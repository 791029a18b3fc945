/** Physics, with a soft body. */
import * as b from '../source/blocks.ts';
import { block, script } from '../source/script.ts';
import type { ActorSource } from '../source/work.ts';
import { animate, common_zh, game_ending, music, START_BUTTON, title_scene } from './common.ts';
import type { Sample } from './sample.ts';

/**
 * Nothing checks for ground, so Jelly can jump again in mid-air. Waiting for the release makes a
 * held button use up one jump and not several. After the last jump three seconds remain in which a
 * doughnut can still be reached before "lose" is sent. The score is compared with exactly 5, which
 * works because each of the five clones adds one point once.
 */
const jelly: ActorSource = {
  name: 'Jelly',
  styles: ['jelly_monster_1'],
  x: 0,
  y: -100,
  scale: 85,
  scripts: [
    script(
      'Gravity pulls me down, and I am as soft as jelly. Try another softness!',
      b.on_scene(),
      block('physics2_set_gravity', { value: 10, dir: -90 }),
      block('physics2_set_boundary', { physics_bound_type: 'all_bounds' }),
      block('physics2_set_texture', { texture_type: 'soft' }),
      block('physics2_set_flexibility', { value: 40 }),
    ),
    script(
      'With each click I jump where the arrow points, until my jumps are used up.',
      b.on_scene(),
      b.show_variable('jumps'),
      b.until(
        b.equal(b.get('jumps'), 0),
        b.wait_until(b.mouse_is_down()),
        block('physics2_set_speed', { value: 9, dir: b.direction_of('Arrow') }),
        b.play('boing'),
        b.change('jumps', -1),
        b.wait_until(b.not(b.mouse_is_down())),
      ),
      b.wait(3),
      b.broadcast('lose'),
    ),
    script(
      'Five doughnuts, and I am full.',
      b.on_scene(),
      b.show_variable('score'),
      b.wait_until(b.equal(b.get('score'), 5)),
      b.broadcast('win'),
    ),
  ],
};

/**
 * The dots grow towards the tip: 90, 115 and 140 give radii of about 5.4, 7.2 and 9. The 170 added
 * to each x is the empty left half of the picture.
 */
const DOTS = [90, 115, 140].map((x) => `<circle cx="${170 + x}" cy="16" r="${x / 14 - 1}"/>`).join('');

/**
 * The picture turns about its middle at 170, and the first dot begins near 255, so the drawing
 * keeps about 85 units away from Jelly's middle at every angle. Each turn goes to Jelly first and
 * faces the mouse afterwards, so the direction is taken from where Jelly is now. Jelly reads that
 * direction for its jump.
 */
const arrow: ActorSource = {
  name: 'Arrow',
  // The empty left half keeps the jelly in the middle of the image.
  styles: [
    {
      name: 'Arrow',
      svg: `<svg xmlns="http://www.w3.org/2000/svg" width="340" height="32" fill="#8a4fd8">${DOTS}<path d="M322 2l18 14-18 14z"/></svg>`,
    },
  ],
  y: -100,
  direction: 90,
  scripts: [
    script(
      'I stay with Jelly and point at the mouse.',
      b.on_scene(),
      b.forever(b.go_to_actor('Jelly'), b.face('__mouse')),
    ),
  ],
};

/**
 * The hidden original walks from place to place and leaves a clone at each. The first three places
 * are 80 above cakes 1 to 3. The number of clones has to agree with the 5 in Jelly's script and in
 * the hint. A clone leaves its loop when Jelly is nearer than 90 and scores before it fades, so
 * the win does not wait for the animation. Eight steps of 12 bring the transparency to 96, and
 * then the clone is deleted.
 */
const doughnut: ActorSource = {
  name: 'Doughnut',
  styles: ['doughnut'],
  hidden: true,
  scripts: [
    script(
      'I leave a clone at each of five places. Move them to make your own level!',
      b.on_scene(),
      ...[b.go_to(-200, -110), b.clone(), b.go_to(200, 70), b.clone(), b.go_to(-190, 260), b.clone()],
      ...[b.go_to(230, -250), b.clone(), b.go_to(120, 320), b.clone()],
    ),
    script(
      'Each doughnut spins until Jelly eats it.',
      b.on_clone(
        b.show(),
        b.until(b.less(b.distance_to('Jelly'), 90), b.turn(2)),
        b.play('pop'),
        b.change('score', 1),
        b.repeat(8, b.change_size(12), b.change_effect('transparency', 12)),
        b.delete_clone(),
      ),
    ),
  ],
};

/**
 * One script serves all the cakes. The switch is given as the text 'false', not as a boolean.
 */
const solid = script(
  'I am solid, but gravity does not move me.',
  b.on_scene(),
  block('physics2_enable_force', { is_enable: 'false' }),
);
/**
 * The number is part of the name, and `zh` builds its names from the list 1 to 4, so a fifth cake
 * needs its number there too. Cake 4 is scaled to 270 at the bottom of the stage, where it serves
 * as a floor.
 */
const cake = (number: number, x: number, y: number, scale = 85): ActorSource => ({
  name: `Cake ${number}`,
  styles: ['cake_platform'],
  x,
  y,
  scale,
  scripts: [solid],
});

/**
 * The limits stand in several places: 15 in `jumps` and in the hint, 5 in the hint, in Jelly's
 * script and in the number of clones. The hint is also a key in `zh`, so a new wording must be
 * copied there.
 */
export const jelly_jump: Sample = {
  work: {
    name: 'Jelly Jump',
    toolbox: ['physics2'],
    variables: [
      { name: 'score', value: 0, monitor: { x: -295, y: 435, theme: 'score', hidden: true } },
      { name: 'jumps', value: 15, monitor: { x: 150, y: 435, hidden: true } },
    ],
    scenes: [
      title_scene({
        text: 'Jelly Jump',
        hint: 'Click to jump.\nEat 5 doughnuts in 15 jumps!',
        outline: '#a8327d',
        background: 'candy_land',
        next: 'Game',
        cast: [
          { name: 'Jelly', styles: ['jelly_monster'], y: 30, scale: 180, scripts: [animate(b.on_start())] },
          { name: 'Doughnut', styles: ['doughnut'], x: 210, y: 110, scale: 140 },
        ],
      }),
      {
        name: 'Game',
        styles: ['candy_land'],
        scripts: [music('merry_go_round')],
        actors: [
          ...[jelly, arrow, doughnut],
          ...[cake(1, -210, -190), cake(2, 210, -10), cake(3, -210, 180), cake(4, 0, -430, 270)],
          ...game_ending,
        ],
      },
    ],
    zh: {
      ...common_zh,
      'Jelly Jump': '果冻跳跳',
      'Click to jump.\nEat 5 doughnuts in 15 jumps!': '点击就能跳。\n跳 15 次，吃掉 5 个甜甜圈！',
      Jelly: '果冻',
      Arrow: '箭头',
      Doughnut: '甜甜圈',
      ...Object.fromEntries([1, 2, 3, 4].map((number) => [`Cake ${number}`, `蛋糕${number}`])),
      jumps: '剩余次数',
      'Gravity pulls me down, and I am as soft as jelly. Try another softness!':
        '引力把我往下拉，我的身体像果冻一样软。换个数值试试！',
      'With each click I jump where the arrow points, until my jumps are used up.':
        '每点击一次，我就朝箭头的方向跳，直到次数用完。',
      'Five doughnuts, and I am full.': '吃掉 5 个甜甜圈，我就饱了。',
      'I stay with Jelly and point at the mouse.': '我跟着果冻，并且指向鼠标。',
      'I leave a clone at each of five places. Move them to make your own level!':
        '我在五个位置各留下一个克隆体。改一改位置，做出你自己的关卡！',
      'Each doughnut spins until Jelly eats it.': '每个甜甜圈都转个不停，直到被果冻吃掉。',
      'I am solid, but gravity does not move me.': '我很结实，引力也拉不动我。',
    },
  },
  preview_y: -60,
  banner: { background: 'candy_land', hero: 'jelly_monster_1', thing: 'doughnut' },
  async demo(player) {
    await player.click(START_BUTTON);
    // Gives Jelly time to drop and come to rest, so that the recorded jumps start from about the
    // same spot.
    await player.wait(1.5);
    player.record();
    // Each row is a point to aim at and the seconds to let that jump play out, 3.7 seconds in all.
    for (const [x, y, seconds] of [
      [230, -100, 1.1],
      [-200, 60, 1.4],
      [260, 220, 1.2],
    ] as const) {
      // One click does both jobs: Arrow turns to the mouse, and Jelly takes its direction from
      // Arrow.
      await player.click({ x, y });
      await player.wait(seconds);
    }
  },
};
