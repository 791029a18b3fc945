import { type JSONOpList, moveOp } from 'ot-json1';
import { expect, test, vi } from 'vitest';
import type { VariableRecord } from '#document/project_document.ts';
import { Friend, lasting, OneProcess } from '../one_process.ts';
import { with_list, write_list } from './edits.ts';

const delete_list: JSONOpList[] = [
  ['variable_order', 0, { r: true }],
  ['variables', 'list', { r: true }],
];
const sort = (from: number) => moveOp(['variable_order', from], ['variable_order', from + 1]) as JSONOpList;

function with_variables(...ids: string[]) {
  const { list } = with_list.variables as Record<string, VariableRecord>;
  const added = ids.map((id) => [id, { ...list, id, type: 'any', value: 0 }]);
  return { ...with_list, variables: { list, ...Object.fromEntries(added) }, variable_order: ['list', ...ids] };
}

test.each<[string, (a: Friend, b: Friend, c: Friend) => void]>([
  [
    'the other deletes it',
    (a, b) => {
      b.edit(sort(2), write_list('old', 'b'));
      a.edit(sort(1), ...delete_list);
    },
  ],
  [
    'both bring it back, which a third has deleted',
    (a, b, c) => {
      for (const friend of [a, b]) friend.go_offline();
      a.edit(sort(1), write_list('old', 'a'));
      b.edit(sort(2), write_list('old', 'b'));
      c.edit(...delete_list);
    },
  ],
])('a list in which somebody writes is listed once, when two sort the variables and %s', async (_, edit) => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const work = new OneProcess(with_variables('1', '2', '3'));
  const friends = [new Friend(work), new Friend(work), new Friend(work)] as const;
  for (const friend of friends) friend.join();
  await work.calm_down();
  edit(...friends);
  await work.calm_down();
  for (const friend of friends) friend.go_online();
  await work.calm_down();
  expect([...work.document.variable_order].sort()).toEqual(['1', '2', '3', 'list']);
  for (const { store } of friends) expect(lasting(store.getDoc())).toEqual(work.document);
});
