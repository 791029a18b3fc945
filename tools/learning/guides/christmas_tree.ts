/*
 * Describes a work in which one tier clones itself into a tree, and lights circle round it as the
 * mouse steers. The tree's start script sets the order: when the tiers stand it sends 点灯, which
 * starts the lights and the star, and then 变色 every two seconds. The block that answers 变色 and the
 * one that changes the style lie apart, to be joined by hand.
 */
import { common_zh, music } from '../samples/common.ts';
import * as b from '../source/blocks.ts';
import { block, loose, script, with_id } from '../source/script.ts';
import type { ActorSource, Work } from '../source/work.ts';
import { BLUE, block_ids, drawing, GOLD, GREEN, hint, PURPLE, RED } from './common.ts';

/**
 * Fixed ids for the two blocks to be joined; `with_stable_ids` keeps ids that the source gives.
 */
const [ON_CHANGE, NEXT_COLOUR] = block_ids(5);

/**
 * Drawn twice in each style: in white 9 lower, then in colour over it, which leaves a white rim
 * below.
 */
const TIER = 'M0-110Q-60-10-170 55Q-160 85-115 76Q-95 108-42 92Q0 120 42 92Q95 108 115 76Q160 85 170 55Q60-10 0-110z';

/**
 * Each round clones first and then moves on, so the clones stay at sizes 140, 120, 100, 80 and 60
 * with y from -190 to 130. The original ends as the top tier, at size 40 and y = 210.
 */
const tree: ActorSource = {
  name: '圣诞树',
  styles: [GREEN, BLUE, PURPLE, RED].map(({ name, light, main, dark }) =>
    drawing(
      name,
      344,
      236,
      `<linearGradient id="a"><stop stop-color="${light}"/><stop offset=".45" stop-color="${main}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
<path d="${TIER}" transform="translate(0 9)" fill="#fff"/><path d="${TIER}" fill="url(#a)"/>`,
    ),
  ),
  y: -190,
  scale: 140,
  scripts: [
    script('把右边的积木拼进来：每一层都会变色。', with_id(ON_CHANGE, b.on_message('变色'))),
    // Lower than in the other guides: this hat is wider.
    loose([230, 134], with_id(NEXT_COLOUR, b.next_style())),
    script(
      '克隆体一层比一层高、一层比一层小，叠成一棵树。',
      b.on_start(),
      b.repeat(5, b.wait(0.08), b.clone(), b.change_y(80), b.change_size(-20)),
      b.to_front(),
      b.broadcast('点灯'),
      b.forever(b.wait(2), b.broadcast('变色')),
    ),
    script('新的一层盖在下面的一层上。', b.on_clone(b.to_front())),
  ],
};

const trig = (OP: 'SIN' | 'COS') => block('math_trig', { OP, NUM: b.plus(b.get('角度'), b.get('转动')) });

/**
 * Each of the 40 clones relies on the 角度 and 半径 it was made with: the first has 0 and 235, the
 * last 39 * 41 = 1599 and 235 - 39 * 5 = 40. The smaller radius also puts a light higher: where
 * the cosine is 0, y is 260 - 235 * 2.2 = -257 for the first and 172 for the last.
 */
const light: ActorSource = {
  name: '彩灯',
  styles: [GOLD, RED, BLUE].map(({ name, light, main }) =>
    drawing(
      name,
      44,
      44,
      `<circle r="22" fill="${light}" opacity=".4"/><circle r="14" fill="${main}" stroke="#fff" stroke-width="2"/><circle cx="-4" cy="-4" r="5" fill="#fff"/>`,
    ),
  ),
  hidden: true,
  variables: [
    { name: '角度', value: 0 },
    { name: '半径', value: 235 },
  ],
  scripts: [
    script(
      '彩灯绕着树一圈一圈向上排，越高离树干越近。',
      b.on_message('点灯', b.repeat(40, b.clone(), b.next_style(), b.change('角度', 41), b.change('半径', -5))),
    ),
    script(
      '用正弦和余弦转圈：近的大，远的小，转到树后就藏起来，看上去就是立体的。',
      b.on_clone(
        b.to_front(),
        b.forever(
          b.set_x(b.times(b.get('半径'), trig('SIN'))),
          b.set_y(b.minus(260, b.times(b.get('半径'), b.plus(2.2, b.times(trig('COS'), 0.3))))),
          b.set_size(b.plus(70, b.times(trig('COS'), 35))),
          b.if_else(b.greater(trig('COS'), -0.25), [b.show()], [b.hide()]),
        ),
      ),
    ),
    script(
      '鼠标在哪一边，彩灯就往哪一边转。',
      b.on_start(),
      b.forever(b.if_else(b.less(b.mouse_x(), 0), [b.change('转动', -1.5)], [b.change('转动', 1.5)])),
    ),
  ],
};

/**
 * Twenty steps up and twenty down bring the size back to where it was, so the endless loop does
 * not drift.
 */
const star: ActorSource = {
  name: '星星',
  styles: ['star'],
  y: 275,
  hidden: true,
  scripts: [
    script(
      '树顶的星星一闪一闪。',
      b.on_message(
        '点灯',
        b.to_front(),
        b.show(),
        b.play('magic'),
        b.forever(b.repeat(20, b.change_size(1)), b.repeat(20, b.change_size(-1))),
      ),
    ),
  ],
};

const trunk: ActorSource = {
  name: '树干',
  styles: [
    drawing(
      '树干',
      300,
      130,
      '<ellipse cy="38" rx="150" ry="26" fill="#2b2350" opacity=".25"/><path d="M-34-65h68v100a34 12 0 0 1-68 0z" fill="#8a5434"/>',
    ),
  ],
  y: -350,
};

/**
 * 转动 belongs to the work and not to the light, so that one script turns it and all the clones read
 * the same value.
 */
export const christmas_tree: Work = {
  name: '3D圣诞树',
  variables: [{ name: '转动', value: 0 }],
  scenes: [
    {
      name: '雪夜',
      styles: ['northern_lights'],
      scripts: [music('merry_go_round')],
      actors: [tree, { ...hint('左右移动鼠标，转动圣诞树！'), y: 390 }, star, light, trunk],
    },
  ],
  zh: common_zh,
};
