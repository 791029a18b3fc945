import { common_zh, game_ending, music } from '../samples/common.ts';
import * as b from '../source/blocks.ts';
import { type BlockSource, script, with_id } from '../source/script.ts';
import type { ActorSource, Work } from '../source/work.ts';
import { BLUE, block_ids, drawing, GOLD, hint, PURPLE, prepared, RED, SCORE, win_at } from './common.ts';

const [IF, SLOW_DOWN, IS_PRESSED] = block_ids(1);

const knife: ActorSource = {
  name: '水果刀',
  styles: [RED, BLUE, GOLD, PURPLE].map(({ name, light, main, dark }) =>
    drawing(
      name,
      150,
      150,
      `<g transform="rotate(35)"><rect x="-13" y="26" width="22" height="56" rx="10" fill="#3d2b5c"/>
<path d="M-15 28V-80Q26-50 25 28z" fill="${main}"/><path d="M-15-80Q26-50 25 28H13Q14-42-15-80z" fill="${light}"/>
<rect x="-22" y="22" width="52" height="12" rx="6" fill="${dark}"/><path d="M-2 50v0m0 16v0" stroke="#fff" stroke-width="7" stroke-linecap="round"/></g>`,
    ),
  ),
  scripts: [
    script(
      '把右边的积木拼进“如果”里：按住鼠标，时间就变慢。',
      b.on_start(),
      b.forever(
        b.set('时间', 1),
        with_id(IF, b.if_then(with_id(IS_PRESSED, b.mouse_is_down()))),
        b.go_to_actor('__pointer'),
      ),
    ),
    prepared(with_id(SLOW_DOWN, b.set('时间', 0.3))),
  ],
};

const by_time = (amount: number | BlockSource) => b.times(amount, b.get('时间'));

/** What is thrown up from below; `when_cut` happens to it under the knife. */
const thrown = (name: string, styles: string[], pause: number, ...when_cut: BlockSource[]): ActorSource => ({
  name,
  styles,
  scale: 130,
  hidden: true,
  variables: [{ name: '上升', value: 0 }],
  scripts: [
    script(
      '每隔一会儿抛出一个克隆体。',
      b.on_start(),
      b.forever(b.wait(b.divided(pause, b.get('时间'))), b.next_style(), b.clone()),
    ),
    script(
      '克隆体飞上去又落下来。每一步都乘以“时间”，所以它越小，飞得越慢。',
      b.on_clone(
        b.go_to(b.random(-240, 240), -500),
        b.set('上升', b.random(19, 23)),
        b.show(),
        b.until(
          b.less(b.y_of(), -520),
          b.change_y(by_time(b.get('上升'))),
          b.change('上升', by_time(-0.3)),
          b.turn(by_time(3)),
          b.if_then(b.touching('水果刀'), ...when_cut),
        ),
        b.delete_clone(),
      ),
    ),
  ],
});

const burst = [b.repeat(8, b.change_size(14), b.change_effect('transparency', 12)), b.delete_clone()];

export const fruit_slice: Work = {
  name: '水果切切乐',
  variables: [SCORE, { name: '时间', value: 1 }],
  scenes: [
    {
      name: 'Game',
      styles: ['bamboo_forest'],
      scripts: [music('lantern_festival'), win_at(30)],
      actors: [
        knife,
        hint('移动鼠标切水果，小心炸弹！\n按住鼠标，时间变慢。'),
        thrown(
          '水果',
          ['watermelon', 'apple', 'orange', 'pineapple', 'peach'],
          0.4,
          b.change('score', 1),
          b.play('pop'),
          ...burst,
        ),
        thrown('炸弹', ['bomb'], 4, b.play('explosion'), b.broadcast_and_wait('lose')),
        ...game_ending,
      ],
    },
  ],
  zh: common_zh,
};
