/*
 * Checks that a live workspace and its stored document stay in step when an edit meets outdated
 * scripts, a co-editor or a listener that interferes. `open_scripts` builds both from the same
 * XML. Local edits return through the adapter's callback and replace `scripts.stored`; a
 * co-editor's operation is put into the document first and then announced to the adapter.
 */
import { type Doc, insertOp, type as json1, replaceOp } from 'ot-json1';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BlockEventType } from '../interfaces.ts';
import { Workspace } from '../model/workspace.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { Plyk } from '../plyk.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { json } from '../stored/json.ts';
import { xml } from '../stored/xml.ts';
import { define_test_blocks } from '../utils/test_support.ts';
import { change_look, open_transaction } from './change.ts';
import { events } from './event_service.ts';
import { OTAdapter } from './ot_adapter.ts';

beforeAll(define_test_blocks);
afterAll(() => {
  Plyk.mainWorkspace = undefined;
});

/** Scripts that a workspace shows and keeps in step with. */
function open_scripts(text: string) {
  const scripts = { stored: json.workspace_dom_to_json(xml.text_to_dom(`<xml>${text}</xml>`)) };
  const workspace = new Workspace();
  // `json1.apply` returns a new document and leaves the old one alone. So the adapter gets a
  // function that reads `scripts.stored` afresh, and a test can keep an earlier state to compare
  // with.
  const apply = (op: Parameters<typeof json1.apply>[1]) => {
    scripts.stored = json1.apply(scripts.stored as unknown as Doc, op) as unknown as BlockDataJson;
  };
  const adapter = new OTAdapter(
    () => scripts.stored,
    (ops) => ops.forEach(apply),
  );
  Plyk.mainWorkspace = workspace as WorkspaceSvg;
  // `start` reads `Plyk.mainWorkspace`, which must be set by then. The blocks are loaded with
  // events off, or the load would reach the document as an edit.
  adapter.start();
  events.without(() => json.json_to_workspace(scripts.stored, workspace));
  return { scripts, workspace, adapter, apply };
}

test('a block whose input is no more lies free, and can be deleted without a trace in the document', () => {
  const { scripts, workspace } = open_scripts(
    "<block type='wait' id='wait' x='50' y='60'><value name='OLD'><block type='math_arithmetic' id='sum'/></value></block>",
  );
  const sum = workspace.get_block_by_id('sum');
  // `sum` lands 40 to the right of and 40 below its old parent at [50, 60].
  expect([sum?.parent_block, sum?.get_location()]).toEqual([null, [90, 100]]);
  sum?.dispose();
  expect(Object.keys(scripts.stored.blocks)).toEqual(['wait']);
  expect(scripts.stored.connections.wait).toEqual({});
});

test('a folded block that is opened for a look, as soon as it is there, survives an edit and its undo', () => {
  const { scripts, workspace } = open_scripts("<block type='repeat_forever' id='loop' x='9' y='9' collapsed='true'/>");
  const { stored } = scripts;
  const loop = workspace.get_block_by_id('loop') ?? expect.fail('no loop');
  change_look(loop, () => loop.set_collapsed(false));
  loop.move_to(70, 80);
  expect(loop.collapsed).toBe(false);
  workspace.undo();
  // Only the move is taken back; opening the block for a look must leave no trace in the document.
  expect(scripts.stored).toEqual(stored);
});

test('a co-editor is heard while a block is dragged, but seen after the drop', () => {
  const { scripts, workspace, adapter, apply } = open_scripts(
    "<block type='self_prev_next_style' id='step' x='9' y='9'><field name='prev_or_next'>next</field></block>",
  );
  const step = workspace.get_block_by_id('step');
  const drag = open_transaction();
  step?.move_to(70, 80);
  const op = replaceOp(['blocks', 'step', 'fields', 'prev_or_next'], 'next', 'prev');
  // The open transaction makes `catch_up` wait, so the live field still reads `next` until
  // `commit`, though the document has `prev` already.
  apply(op);
  adapter.decompose_and_transform_op(op as never);
  expect(step?.get_field_value('prev_or_next')).toBe('next');
  drag.commit();
  expect(step?.get_field_value('prev_or_next')).toBe('prev');
  expect(scripts.stored.blocks.step).toMatchObject({ location: [70, 80], fields: { prev_or_next: 'prev' } });
  // Undoing the drag would take the other's change back too.
  expect(workspace.get_undo_stack()).toEqual([]);
});

test('of two loops that two people put into each other at once neither is lost', () => {
  const { scripts, workspace, adapter, apply } = open_scripts(
    "<block type='repeat_forever' id='a' x='9' y='9'/><block type='repeat_forever' id='b' x='90' y='9'/>",
  );
  const inside = { type: 'input', input_type: 'statement', input_name: 'DO' };
  for (const [child, parent] of [
    ['a', 'b'],
    ['b', 'a'],
  ] as const) {
    // First a goes into b, then b into a, which makes a ring in the document. `catch_up` settles
    // it and writes the result back: a lies free with b inside, and b holds nothing.
    const op = insertOp(['connections', parent, child], inside);
    apply(op);
    adapter.decompose_and_transform_op(op as never);
  }
  expect(workspace.get_top_blocks().map(({ id }) => id)).toEqual(['a']);
  expect(workspace.get_block_by_id('b')?.parent_block?.id).toBe('a');
  expect(scripts.stored.connections).toEqual({ a: { b: inside }, b: {} });
});

test('a listener that takes an edit back at once leaves the document as it was', () => {
  const { scripts, workspace } = open_scripts("<block type='self_prev_next_style' id='step' x='9' y='9'/>");
  const before = structuredClone(scripts.stored);
  // The undo runs while the deletion is still being reported. `as_of_now` rereads the blocks when
  // a patch is sent, so what is written is their present state.
  workspace.add_event_listener(BlockEventType.DELETE, () => workspace.undo());
  workspace.get_block_by_id('step')?.dispose();
  expect(workspace.get_block_by_id('step')).not.toBeNull();
  expect(scripts.stored).toEqual(before);
});
