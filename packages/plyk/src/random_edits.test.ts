import { type Doc, type as json1 } from 'ot-json1';
import { beforeAll, expect, test } from 'vitest';
import type { Block } from './block.ts';
import type { BlockDataJson } from './block_data.ts';
import { ops_of_patch } from './block_ops.ts';
import { events } from './event_service.ts';
import { MutationAddButton, MutationRemoveButton } from './fields/field_mutation.ts';
import { json } from './json.ts';
import { define_test_blocks, reread } from './test_support.ts';
import { type UndoStep, Workspace } from './workspace.ts';
import { xml } from './xml.ts';

beforeAll(define_test_blocks);

/** Repeatable chance: the same seed gives the same numbers. */
function make_random(seed: number) {
  let state = seed;
  return (below: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
}

const TYPES = [
  'start_on_click',
  'repeat_forever',
  'self_go_forward',
  'wait',
  'self_prev_next_style',
  'math_arithmetic',
  'text_join',
  'controls_if',
  'lists_get_value',
  'math_number',
];

test('the operations of any edits, applied to the document, give what the workspace shows', () => {
  const seed = Number(process.env.SEED) || Math.floor(Math.random() * 2 ** 31);
  const random = make_random(seed);
  const pick = <T>(list: T[]) => list[random(list.length)];
  const log: string[] = [];

  const entities = ['scene', 'actor'];
  const documents: Record<string, BlockDataJson> = {};
  const histories: Record<
    string,
    { undo: ReturnType<Workspace['get_undo_stack']>; redo: ReturnType<Workspace['get_redo_stack']> }
  > = {};
  for (const entity of entities) {
    documents[entity] = { blocks: {}, connections: {}, comments: {} };
    histories[entity] = { undo: [], redo: [] };
  }
  let entity = 'scene';
  const stored = () => documents[entity] as BlockDataJson;

  const workspace = new Workspace();
  workspace.add_patch_listener((patch) => {
    for (const op of ops_of_patch(patch, stored())) {
      documents[entity] = json1.apply(stored() as unknown as Doc, op) as unknown as BlockDataJson;
    }
  });
  workspace.set_undo_stack(histories.scene?.undo ?? []);
  workspace.set_redo_stack(histories.scene?.redo ?? []);

  const real_blocks = () => workspace.get_all_blocks().filter((block) => !block.is_shadow());
  const connect = (block: Block) => {
    const inside = new Set(block.get_descendants());
    const plug = block.output_connection ?? block.previous_connection;
    const sockets = workspace
      .get_all_blocks()
      .filter((other) => !inside.has(other) && !other.is_shadow())
      .flatMap((other) => other.get_child_connections())
      .filter((socket) => plug && socket.fits(plug));
    const socket = pick(sockets);
    if (plug && socket) socket.connect(plug);
  };

  const edits: Record<string, () => void> = {
    create: () => {
      const type = pick(TYPES) ?? '';
      const with_shadow =
        type === 'wait'
          ? "<value name='time'><shadow type='math_number'><field name='NUM'>1</field></shadow></value>"
          : '';
      const mutation = type === 'text_join' ? "<mutation items='2'/>" : '';
      const text = `<block type='${type}' x='${random(500)}' y='${1 + random(500)}'>${mutation}${with_shadow}</block>`;
      workspace.change(() => {
        const block = xml.dom_to_block(xml.text_to_dom(text), workspace);
        if (random(2)) connect(block);
      });
    },
    connect: () => {
      const block = pick(real_blocks());
      if (block) connect(block);
    },
    unplug: () => pick(real_blocks())?.unplug(random(2) === 1),
    move: () => pick(workspace.get_top_blocks())?.move_to(random(900), random(900)),
    remove: () => pick(real_blocks())?.dispose(random(2) === 1),
    field: () => {
      const field = pick(
        workspace
          .get_all_blocks()
          .flatMap((block) => block.inputList.flatMap((input) => input.fieldRow))
          .filter((one) => one.serializable && one.name),
      );
      field?.set_value(
        field.name === 'NUM' ? random(100) : (pick(['first', 'last', 'prev', 'next', "it's <b>"]) ?? ''),
      );
    },
    press: () =>
      pick(
        workspace
          .get_all_blocks()
          .flatMap(({ inputList }) =>
            inputList.flatMap(({ fieldRow }) =>
              fieldRow.filter((field) => field instanceof MutationAddButton || field instanceof MutationRemoveButton),
            ),
          ),
      )?.click(),
    state: () => {
      const block = pick(real_blocks());
      pick<() => void>([
        () => block?.set_collapsed(!block.collapsed),
        () => block?.set_disabled(!block.disabled),
        () => block?.set_comment_text(pick([null, 'a note', '']) ?? null),
        () => block?.set_chunk_visibility(pick(['visible', 'translucent']) ?? 'visible'),
      ])?.();
    },
    note: () => {
      const comment = pick(workspace.get_comments());
      if (!comment || random(3) === 0)
        workspace.change(() => workspace.new_comment().update({ text: `note ${random(10)}` }));
      else if (random(2)) comment.update({ expanded: !comment.get_record().expanded });
      else comment.dispose();
    },
    undo: () => workspace.undo(),
    redo: () => workspace.undo(true),
    switch: () => {
      entity = pick(entities) ?? entity;
      events.disable();
      workspace.clear();
      json.json_to_workspace(stored(), workspace);
      events.enable();
      workspace.set_undo_stack(histories[entity]?.undo ?? []);
      workspace.set_redo_stack(histories[entity]?.redo ?? []);
    },
  };

  const states = new Map<UndoStep, { before: BlockDataJson; after: BlockDataJson }>();
  for (let step = 0; step < 600; step += 1) {
    const name = pick([...Object.keys(edits), 'create', 'create', 'connect', 'connect', 'undo']) ?? '';
    log.push(name);
    const context = `SEED=${seed}, step ${step}: ${log.slice(-6).join(', ')}`;
    const before = stored();
    const step_back = workspace.get_undo_stack().at(-1);
    const step_on = workspace.get_redo_stack().at(-1);
    try {
      (edits[name] ?? expect.fail)();
    } catch (error) {
      throw new Error(`${context}: ${(error as Error).stack}`);
    }
    const last = workspace.get_undo_stack().at(-1);
    if (name === 'undo' && step_back) {
      expect(stored(), context).toEqual(states.get(step_back)?.before);
    } else if (name === 'redo' && step_on) {
      expect(stored(), context).toEqual(states.get(step_on)?.after);
    } else if (name !== 'switch' && last && last !== step_back) {
      states.set(last, { before, after: stored() });
    }
    expect(json.workspace_to_json(workspace), context).toEqual(stored());
    expect(reread(workspace), context).toEqual(stored());
  }
});
