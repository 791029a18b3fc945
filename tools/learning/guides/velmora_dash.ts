import { animate, common_zh, game_ending, music } from '../samples/common.ts';
import * as b from '../source/blocks.ts';
import { script, with_id } from '../source/script.ts';
import type { ActorSource, Work } from '../source/work.ts';
import { block_ids, coins, hint, prepared, SCORE, win_at } from './common.ts';

const [IF, CAST, IS_NEAR] = block_ids(4);

const GROUND = -270;
const HAND = { x: -90, y: GROUND + 70 };

const skill: ActorSource = {
  name: '技能',
  styles: ['fireball_1', 'lightning_3', 'tornado_1', 'shock_wave_3'],
  ...HAND,
  scale: 65,
  scripts: [
    script(
      '把右边的积木拼进“如果”里：怪物一靠近就放技能。',
      b.on_start(),
      b.hide(),
      b.forever(with_id(IF, b.if_then(with_id(IS_NEAR, b.less(b.distance_to('怪物'), 300))))),
    ),
    prepared(with_id(CAST, b.call('放技能'))),
    script(
      '技能向前飞出去，再悄悄回到维莫拉身边。',
      b.define('放技能', [], b.play('whoosh'), b.show(), b.repeat(45, b.change_x(9)), b.hide(), b.set_x(HAND.x)),
    ),
  ],
};

const velmora: ActorSource = {
  name: 'Velmora',
  styles: ['velmora_walking'],
  x: -200,
  y: GROUND + 80,
  scale: 80,
  variables: [{ name: '上升', value: 0 }],
  scripts: [
    script(
      '按下鼠标就跳起来：先越升越慢，再越落越快。',
      b.on_start(),
      b.forever(
        b.wait_until(b.mouse_is_down()),
        b.play('jump'),
        b.set('上升', 20),
        b.repeat(41, b.change_y(b.get('上升')), b.change('上升', -1)),
      ),
    ),
    animate(),
  ],
};

const monster: ActorSource = {
  name: '怪物',
  styles: ['jelly_monster'],
  x: 250,
  y: GROUND + 58,
  scale: 80,
  scripts: [
    script(
      '怪物冲过来：碰到维莫拉就输了，被技能打中就飞走。',
      b.on_start(),
      b.forever(
        b.point(0),
        b.go_to(380, GROUND + 58),
        b.until(
          b.or(b.touching('技能'), b.less(b.x_of(), -380)),
          b.change_x(-5),
          b.if_then(b.touching('Velmora'), b.broadcast_and_wait('lose')),
        ),
        b.if_then(b.touching('技能'), b.play('hit'), b.repeat(30, b.change_x(12), b.change_y(18), b.turn(-15))),
      ),
    ),
    animate(),
  ],
};

const cloud: ActorSource = {
  name: '白云',
  styles: ['cloud'],
  y: 190,
  scripts: [
    script(
      '白云向后飘，维莫拉就像在向前跑。',
      b.on_start(),
      b.forever(b.change_x(-2), b.if_then(b.less(b.x_of(), -420), b.set_x(420))),
    ),
  ],
};

export const velmora_dash: Work = {
  name: '维莫拉向前冲',
  variables: [SCORE],
  scenes: [
    {
      name: 'Game',
      styles: ['grassland_level'],
      scripts: [music('pixel_adventure'), win_at(10)],
      actors: [
        skill,
        hint('点击鼠标跳起来，收集金币！'),
        velmora,
        monster,
        coins('Velmora', -30, 80),
        ...game_ending,
        cloud,
      ],
    },
  ],
  zh: common_zh,
};
