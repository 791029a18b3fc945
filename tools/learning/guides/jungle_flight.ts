import { common_zh, game_ending, music } from '../samples/common.ts';
import * as b from '../source/blocks.ts';
import { script, with_id } from '../source/script.ts';
import type { ActorSource, Work } from '../source/work.ts';
import { block_ids, coins, hint, prepared, SCORE, win_at } from './common.ts';

const [START, BE_INVINCIBLE] = block_ids(3);

const is_invincible = b.equal(b.get('无敌'), 1);

const flier: ActorSource = {
  name: '飞行家',
  styles: ['bird_1', 'bee_1', 'bat_1', 'dragon_1'],
  x: -160,
  scale: 75,
  scripts: [
    script('把右边的积木拼到“开始”下面：撞到竹子也不怕。', with_id(START, b.on_start())),
    prepared(with_id(BE_INVINCIBLE, b.set('无敌', 1))),
    script(
      '按住鼠标向上飞，松开就向下落。',
      b.on_scene(),
      b.forever(
        b.if_else(
          b.mouse_is_down(),
          [b.point(15), b.if_then(b.less(b.y_of(), 380), b.change_y(6))],
          [b.point(-10), b.if_then(b.greater(b.y_of(), -340), b.change_y(-3))],
        ),
      ),
    ),
  ],
};

const shield: ActorSource = {
  name: '护盾',
  styles: ['force_field'],
  scale: 80,
  hidden: true,
  scripts: [
    script(
      '无敌的时候，护盾一直跟着飞行家。',
      b.on_start(),
      b.wait_until(is_invincible),
      b.play('power_up'),
      b.show(),
      b.forever(b.go_to_actor('飞行家'), b.turn(4)),
    ),
  ],
};

const bamboo: ActorSource = {
  name: '竹子',
  styles: ['bamboo_pole'],
  x: 170,
  y: -240,
  scripts: [
    script(
      '竹子一根在下、一根在上，轮流出现。',
      b.on_start(),
      b.hide(),
      b.forever(b.go_to(360, b.times(b.y_of(), -1)), b.clone(), b.wait(1.1)),
    ),
    script(
      '撞到竹子就输了；可要是无敌，竹子就会被撞飞。',
      b.on_clone(
        b.show(),
        b.until(b.touching('飞行家'), b.change_x(-5), b.if_then(b.less(b.x_of(), -360), b.delete_clone())),
        b.if_then(b.not(is_invincible), b.broadcast_and_wait('lose')),
        b.play('punch'),
        b.repeat(25, b.change_x(22), b.turn(-14)),
        b.delete_clone(),
      ),
    ),
  ],
};

export const jungle_flight: Work = {
  name: '飞跃丛林',
  variables: [SCORE, { name: '无敌', value: 0 }],
  scenes: [
    {
      name: 'Game',
      styles: ['jungle'],
      scripts: [music('sunny_walk'), win_at(10)],
      actors: [flier, hint('按住鼠标向上飞，收集金币！'), shield, coins('飞行家', -300, 300), bamboo, ...game_ending],
    },
  ],
  zh: common_zh,
};
