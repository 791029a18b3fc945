import { animate, common_zh, game_ending, music } from '../samples/common.ts';
import * as b from '../source/blocks.ts';
import { script, with_id } from '../source/script.ts';
import type { ActorSource, Work } from '../source/work.ts';
import { BLUE, block_ids, drawing, hint, prepared, SCORE, win_at } from './common.ts';

const [REPEAT, TURN, FIRE, EXTRA_BULLETS] = block_ids(2);

const plasma = drawing(
  '能量球',
  84,
  84,
  `<circle r="42" fill="${BLUE.main}" opacity=".35"/><circle r="31" fill="${BLUE.main}"/><circle r="20" fill="${BLUE.light}"/><circle r="11" fill="#fff"/>`,
);

const bullet: ActorSource = {
  name: '子弹',
  styles: ['laser_bolt', 'fireball_1', 'star', plasma],
  y: -150,
  direction: 90,
  scale: 60,
  scripts: [
    script(
      '把右边的积木拼进“重复执行”里：一次射出更多子弹。',
      b.on_start(),
      b.forever(
        b.point(40),
        with_id(REPEAT, b.repeat(with_id(EXTRA_BULLETS, b.get('加强弹')))),
        b.point(90),
        b.clone(),
        b.wait(0.45),
      ),
    ),
    prepared(with_id(TURN, b.turn(20)), with_id(FIRE, b.clone())),
    script('我自己藏起来，只让克隆体飞出去。', b.on_start(), b.hide()),
    script(
      '克隆体从飞船出发，一直向前飞。',
      b.on_clone(b.go_to_actor('飞船'), b.show(), b.repeat(38, b.forward(15)), b.delete_clone()),
    ),
  ],
};

const ship: ActorSource = {
  name: '飞船',
  styles: ['spaceship'],
  y: -320,
  direction: 90,
  scale: 75,
  scripts: [script('飞船跟着鼠标左右移动。', b.on_start(), b.to_front(), b.forever(b.set_x(b.mouse_x()))), animate()],
};

const invader: ActorSource = {
  name: '飞碟',
  styles: ['ufo', 'explosion_3'],
  scale: 60,
  hidden: true,
  scripts: [
    script('飞碟一个接一个地出现。', b.on_start(), b.forever(b.clone(), b.wait(0.5))),
    script(
      '克隆体向下飞：撞到飞船就输了，被子弹打中就爆炸。',
      b.on_clone(
        b.go_to(b.random(-260, 260), 480),
        b.show(),
        b.until(
          b.touching('子弹'),
          b.change_y(-5),
          b.if_then(b.touching('飞船'), b.broadcast_and_wait('lose')),
          b.if_then(b.less(b.y_of(), -480), b.delete_clone()),
        ),
        b.change('score', 1),
        b.play('hit'),
        b.set_style('explosion_3'),
        b.fade_out(0.25),
        b.delete_clone(),
      ),
    ),
  ],
};

export const space_battle: Work = {
  name: '太空大战',
  variables: [SCORE, { name: '加强弹', value: 4 }],
  scenes: [
    {
      name: 'Game',
      styles: ['outer_space'],
      scripts: [music('space_journey'), win_at(30)],
      actors: [bullet, hint('左右移动鼠标，击落飞碟！'), ship, invader, ...game_ending],
    },
  ],
  zh: common_zh,
};
