/** What the guides' projects have in common. They are written in Chinese, as the guides speak. */
import { guide_v2_projects } from '#features/learning/guides/guide_projects.ts';
import { small_lettering } from '../samples/common.ts';
import * as b from '../source/blocks.ts';
import { type BlockSource, loose, script } from '../source/script.ts';
import type { ActorSource, VariableSource } from '../source/work.ts';

/** The ids that a guide looks for, in the order in which its connections name them. */
export function block_ids(guide_id: number) {
  const joins = guide_v2_projects.get(String(guide_id))?.steps.flatMap((step) => step.connect_blocks ?? []) ?? [];
  const [first = '', second = '', third = '', fourth = ''] = new Set(
    joins.flatMap((one) => [one.parent_id, one.child_id]),
  );
  return [first, second, third, fourth] as const;
}

/** What the child snaps in: right of the first script's hat, where the bubble never covers it. */
export const prepared = (...blocks: BlockSource[]) => loose([230, 84], ...blocks);

export const SCORE: VariableSource = { name: 'score', value: 0, monitor: { x: -295, y: 435, theme: 'score' } };

export const win_at = (score: number) =>
  script(
    `得到 ${score} 分就赢了。`,
    b.on_start(),
    b.wait_until(b.greater(b.get('score'), score - 1)),
    b.broadcast('win'),
  );

export const hint = (text: string): ActorSource => ({
  name: 'Hint',
  styles: [small_lettering('Hint', text, '#2b2350')],
  y: 310,
  scripts: [script('玩法提示过一会儿就消失。', b.on_start(), b.wait(4), b.fade_out(0.5))],
});

/** A style that is drawn around the origin. */
export const drawing = (name: string, width: number, height: number, shapes: string) => ({
  name,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${-width / 2} ${-height / 2} ${width} ${height}">${shapes}</svg>`,
});

type Paint = { name: string; light: string; main: string; dark: string };

export const RED: Paint = { name: '红色', light: '#ff9a9a', main: '#f5484d', dark: '#c22a3f' };
export const GOLD: Paint = { name: '金色', light: '#ffeb99', main: '#ffc933', dark: '#e8960f' };
export const GREEN: Paint = { name: '绿色', light: '#8fe6a5', main: '#35b868', dark: '#1c8550' };
export const BLUE: Paint = { name: '蓝色', light: '#a5dcff', main: '#3fa2f7', dark: '#2568d4' };
export const PURPLE: Paint = { name: '紫色', light: '#dcb8ff', main: '#a05cf0', dark: '#6f35c4' };

/** They fly in from the right, between two heights. */
export const coins = (collector: string, lowest: number, highest: number): ActorSource => ({
  name: '金币',
  styles: ['coin'],
  hidden: true,
  scripts: [
    script('金币一个接一个地出现。', b.on_start(), b.forever(b.clone(), b.wait(1))),
    script(
      '克隆体向左飞，被接住就得一分。',
      b.on_clone(
        b.go_to(350, b.random(lowest, highest)),
        b.show(),
        b.until(b.touching(collector), b.change_x(-5), b.if_then(b.less(b.x_of(), -350), b.delete_clone())),
        b.change('score', 1),
        b.play('coin'),
        b.delete_clone(),
      ),
    ),
    script('金币一边飞一边转。', b.on_clone(b.forever(b.next_style(), b.wait(0.1)))),
  ],
});
