/** The pen, and a function with parameters. */
import * as b from '../source/blocks.ts';
import { script } from '../source/script.ts';
import type { ActorSource } from '../source/work.ts';
import { again_button, animate, common_zh, music, START_BUTTON, title_scene } from './common.ts';
import type { Sample } from './sample.ts';

/**
 * The petal closes on itself: nine turns of 10 and one of 90 make 180 degrees, and doing that
 * twice makes 360, so the star is back at its start and heading. Only then does the flower's own
 * turn of 360 / petals space the ring evenly, 45 degrees for 8 petals. The pen is down only inside
 * 'draw a flower', so the glide between two clicks leaves no line. The colour is set once before
 * the loop, so the hue goes on shifting from flower to flower.
 */
const wand: ActorSource = {
  name: 'Magic star',
  styles: ['star'],
  x: -110,
  y: -270,
  scale: 50,
  scripts: [
    script(
      'Six times I wait for a click, fly there and draw a flower. No two are the same!',
      b.on_scene(),
      b.pen_color('#ff7ac8'),
      b.pen_size(4),
      b.repeat(
        6,
        b.wait_until(b.mouse_is_down()),
        b.glide(0.3, b.mouse_x(), b.mouse_y()),
        b.play('harp'),
        b.call('draw a flower', { petals: b.random(5, 12), size: b.random(10, 18) }),
      ),
      b.hide(),
      b.broadcast('the end'),
    ),
    script(
      'A flower is a ring of petals. After each petal I turn a little and change the color.',
      b.define(
        'draw a flower',
        ['petals', 'size'],
        b.pen_down(),
        b.repeat(
          b.parameter('petals'),
          b.call('draw a petal', { size: b.parameter('size') }),
          b.turn(b.divided(360, b.parameter('petals'))),
          b.change_pen_hue(9),
          b.wait(0.06),
        ),
        b.pen_up(),
      ),
    ),
    script(
      'A petal is two curves: one out and one back. The outer block draws them in a flash.',
      b.define(
        'draw a petal',
        ['size'],
        b.at_once(b.repeat(2, b.repeat(9, b.forward(b.parameter('size')), b.turn(10)), b.turn(90))),
      ),
    ),
  ],
};

/**
 * Hears of the sixth flower only through the message 'the end', so that name must stay the same
 * here and in the wand's first script.
 */
const wizard: ActorSource = {
  name: 'Wizard',
  styles: ['wizard'],
  x: -200,
  y: -320,
  scripts: [
    script('I tell you what to do.', b.on_scene(), b.say('Click the sky six times!', 3)),
    script(
      'The picture is finished.',
      b.on_message('the end', b.play('applause'), b.keep_saying('What a magic garden!')),
    ),
    animate(),
  ],
};

/**
 * Calls the function that `wand` defines, so a new name or another order of parameters there must
 * be followed here. Twelve petals of size 18 are the top of the wand's random ranges.
 */
const title_flowers: ActorSource = {
  name: 'Magic star',
  styles: ['star'],
  x: 130,
  y: 30,
  scale: 50,
  scripts: [
    script(
      'Functions belong to the whole project: this one is made in scene 2.',
      b.on_start(),
      b.pen_color('#ff7ac8'),
      b.pen_size(5),
      b.call('draw a flower', { petals: 12, size: 18 }),
    ),
  ],
};

/**
 * `next` must be the second scene's name. The keys of `zh` are the exact texts, line breaks and
 * script notes included, so a reworded text needs its key changed too. 'advanced' is there for
 * `at_once`.
 */
export const sky_flowers: Sample = {
  work: {
    name: 'Sky Flowers',
    toolbox: ['advanced'],
    scenes: [
      title_scene({
        text: 'Sky Flowers',
        hint: 'Click the sky,\nand the magic pen draws for you.',
        outline: '#23407a',
        background: 'northern_lights',
        next: 'Night sky',
        cast: [
          { name: 'Wizard', styles: ['wizard'], x: -160, y: 20, scale: 130, scripts: [animate(b.on_start())] },
          title_flowers,
        ],
      }),
      {
        name: 'Night sky',
        styles: ['northern_lights'],
        scripts: [music('lullaby')],
        actors: [wand, wizard, again_button],
      },
    ],
    zh: {
      ...common_zh,
      'Sky Flowers': '夜空之花',
      'Click the sky,\nand the magic pen draws for you.': '点一点夜空，\n魔法画笔就为你画画。',
      'Night sky': '夜空',
      'Magic star': '魔法星',
      Wizard: '魔法师',
      'draw a flower': '画一朵花',
      'draw a petal': '画一片花瓣',
      petals: '花瓣数',
      size: '大小',
      'Click the sky six times!': '在夜空里点六下吧！',
      'What a magic garden!': '好神奇的花园！',
      'I tell you what to do.': '我来告诉你怎么玩。',
      'The picture is finished.': '这幅画完成了。',
      'Six times I wait for a click, fly there and draw a flower. No two are the same!':
        '重复六次：等待点击，飞过去，画一朵花。每一朵都不一样！',
      'A flower is a ring of petals. After each petal I turn a little and change the color.':
        '一朵花就是一圈花瓣。每画完一片，我就转一点，再换个颜色。',
      'A petal is two curves: one out and one back. The outer block draws them in a flash.':
        '一片花瓣是两条弧线：一条出去，一条回来。最外面的积木让它们一下子画完。',
      'Functions belong to the whole project: this one is made in scene 2.':
        '函数在整个作品里都能用：这一个是在第 2 个屏幕里定义的。',
    },
  },
  preview_y: 135,
  banner: { background: 'northern_lights', hero: 'wizard_1', thing: 'star' },
  async demo(player) {
    await player.click(START_BUTTON);
    // The wizard speaks for 3 seconds; this leaves half a second more for the change of scene
    // before recording starts.
    await player.wait(3.5);
    player.record();
    for (const place of [
      { x: -130, y: 270 },
      { x: 160, y: 230 },
      { x: 10, y: 20 },
    ]) {
      await player.click(place);
      // A click counts only once the wand waits again. The glide takes 0.3 seconds and twelve
      // petals 12 × 0.06 = 0.72, so 1.4 outlasts the largest flower.
      await player.wait(1.4);
    }
  },
};
