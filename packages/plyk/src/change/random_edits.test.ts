/*
 * Plays 400 random edits on two workspaces that share one document per entity, each through its
 * own adapter. An edit's operations change the document and are then told to the other editor,
 * except in `both_at_once`, which holds them back to let two edits collide. After each step both
 * workspaces must match the document, and an undo or redo must restore the scripts noted for its
 * step. Choices come from a seed, which a failure names so that the run can be repeated.
 */
import { type Doc, type as json1 } from 'ot-json1';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { MutationAddButton, MutationRemoveButton } from '../fields/field_mutation.ts';
import type { Block } from '../model/block.ts';
import { type UndoStep, Workspace } from '../model/workspace.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { Plyk } from '../plyk.ts';
import { register_procedure_blocks } from '../procedures/procedure_blocks.ts';
import { ProcedureManager } from '../procedures/procedure_manager.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { json } from '../stored/json.ts';
import { xml } from '../stored/xml.ts';
import { define_test_blocks, reread } from '../utils/test_support.ts';
import type { BlockOp } from './block_ops.ts';
import { open_transaction } from './change.ts';
import { events } from './event_service.ts';
import { GlobalCommentPlugin, OTAdapter } from './ot_adapter.ts';

beforeAll(() => {
  define_test_blocks();
  const manager = new ProcedureManager(() => []);
  register_procedure_blocks(Plyk, manager, ignore, ignore);
});
afterAll(() => {
  Plyk.mainWorkspace = undefined;
});

const ignore = async () => undefined;

/** Repeatable chance: the same seed gives the same numbers. */
function make_random(seed: number) {
  let state = seed;
  return (below: number) => {
    // `Math.imul` keeps the low 32 bits and `>>> 0` makes them unsigned, so the state stays below
    // 2 ** 32. Seed 1 gives 1015568748, about 0.236 of that range, so a first call with 19 returns
    // 4.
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
  'procedures_2_defnoreturn',
  'procedures_2_callnoreturn',
  'procedures_2_return_value',
];

const PARAMETER = "<block type='procedures_2_stable_parameter'><field name='param_name'>a</field></block>";

/** What the toolbox gives a block beside its type. */
const CONTENT: Record<string, string> = {
  wait: "<value name='time'><shadow type='math_number'><field name='NUM'>1</field></shadow></value>",
  text_join: "<mutation items='2'/>",
  procedures_2_defnoreturn: `<mutation><arg name='a'/></mutation><value name='PARAMS0'>${PARAMETER}</value>`,
  procedures_2_callnoreturn: "<mutation name='f'><procedures_2_parameter_shadow name='a' value='0'/></mutation>",
};
const ENTITIES = ['scene', 'actor'] as const;

type Editor = {
  workspace: Workspace;
  adapter: OTAdapter;
  histories: Record<(typeof ENTITIES)[number], [UndoStep[], UndoStep[]]>;
};

const repeats = Number(process.env.REPEATS) || 0;

test('two editors, the document and every undo agree after any edits', { repeats }, () => {
  // `SEED` plays a reported run again. Without it, repeated runs draw a seed each, and a single
  // run uses 1.
  const seed = Number(process.env.SEED) || (repeats ? Math.floor(Math.random() * 2 ** 31) : 1);
  const random = make_random(seed);
  // An empty list gives undefined, so an edit that finds nothing to work on does nothing.
  const pick = <T>(list: readonly T[]) => list[random(list.length)];

  const documents: Record<string, BlockDataJson> = {
    scene: { blocks: {}, connections: {}, comments: {} },
    actor: { blocks: {}, connections: {}, comments: {} },
  };
  let entity: (typeof ENTITIES)[number] = 'scene';
  // A function, because operations replace the document and `entity` changes on the way.
  const stored = () => documents[entity] as BlockDataJson;

  /** Operations on their way to the other editor. */
  let held_back: BlockOp[] | undefined;
  const tell_others = (sender: Workspace, ops: BlockOp[]) => {
    for (const other of editors.filter((editor) => editor.workspace !== sender)) {
      for (const op of ops) other.adapter.decompose_and_transform_op(op);
      note_foreign_changes(other.workspace);
    }
  };

  /** The scripts around each step, as long as nobody else has changed them. */
  const states = new Map<UndoStep, { before: BlockDataJson; after: BlockDataJson } | undefined>();
  /** What can still be undone takes back the own changes alone. */
  const note_foreign_changes = (workspace: Workspace) => {
    // The key stays, with undefined as its value. `has` is then true, so the step is not noted
    // afresh, and after its undo or redo only the comparison of both editors with the document
    // counts.
    for (const step of [...workspace.get_undo_stack(), ...workspace.get_redo_stack()]) states.set(step, undefined);
  };

  const editors: Editor[] = [0, 1].map(() => {
    const workspace = new Workspace();
    const adapter = new OTAdapter(stored, (ops) => {
      held_back?.push(...ops);
      // The document changes before the other editor is told, since its adapter reads the scripts
      // through `stored`.
      for (const op of ops) documents[entity] = json1.apply(stored() as unknown as Doc, op) as unknown as BlockDataJson;
      if (!held_back) tell_others(workspace, ops);
    });
    adapter.register_plugins([new GlobalCommentPlugin()]);
    // The adapter asks nothing of the main workspace that only a drawn one has.
    Plyk.mainWorkspace = workspace as WorkspaceSvg;
    adapter.start();
    return { workspace, adapter, histories: { scene: [[], []], actor: [[], []] } };
  });
  const show_entity = () => {
    for (const { workspace, histories } of editors) {
      // Muted, so that clearing and loading are neither recorded for undo nor sent to the
      // document. The histories of the entity are put in place afterwards.
      events.disable();
      workspace.clear();
      json.json_to_workspace(stored(), workspace);
      events.enable();
      workspace.set_undo_stack(histories[entity][0]);
      workspace.set_redo_stack(histories[entity][1]);
    }
  };
  show_entity();
  // The editor whose hand is at work. The edits below read this variable when they run, so
  // assigning another workspace redirects all of them.
  let workspace = editors[0]?.workspace ?? new Workspace();

  /** Blocks that a hand can take: the parameters in the head of a function go by its buttons only. */
  const real_blocks = () =>
    workspace.get_all_blocks().filter((block) => !block.is_shadow() && block.type !== 'procedures_2_stable_parameter');
  const fields = () =>
    workspace.get_all_blocks().flatMap((block) => block.inputList.flatMap((input) => input.fieldRow));
  const connect = (block: Block) => {
    // Keeps a block from being plugged into its own tree. One with neither an output nor a
    // previous connection stays where it is.
    const inside = new Set(block.get_descendants());
    const plug = block.output_connection ?? block.previous_connection;
    const sockets = real_blocks()
      .filter((other) => !inside.has(other))
      .flatMap((other) => other.get_child_connections())
      .filter((socket) => plug && socket.fits(plug));
    if (plug) pick(sockets)?.connect(plug);
  };

  const edits: Record<string, () => void> = {
    create: () => {
      const type = pick(TYPES) ?? '';
      // y starts at 1, so a block is never created at [0, 0], which `free_place` in the adapter
      // takes for no place.
      const text = `<block type='${type}' x='${random(500)}' y='${1 + random(500)}'>${CONTENT[type] ?? ''}</block>`;
      // Creating and plugging in must be one undo step: the loop below notes only the top step,
      // with the scripts from before the whole edit.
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
      const field = pick(fields().filter(({ serializable, name }) => serializable && name && name !== 'param_name'));
      field?.set_value(field.name === 'NUM' ? random(100) : (pick(['first', 'last', 'next', "it's <b>"]) ?? ''));
    },
    press: () => {
      const buttons = fields().filter(
        (field) => field instanceof MutationAddButton || field instanceof MutationRemoveButton,
      );
      pick(buttons)?.click();
    },
    state: () => {
      const block = pick(real_blocks());
      pick([
        () => block?.set_collapsed(!block.collapsed),
        () => block?.set_disabled(!block.disabled),
        () => block?.set_comment_text(pick([null, 'a note', '']) ?? null),
        () => block?.set_chunk_visibility(pick(['visible', 'translucent'] as const) ?? 'visible'),
      ])?.();
    },
    note: () => {
      const comment = pick(workspace.get_comments());
      // When there is a comment, a new one, a fold or unfold and a removal are equally likely:
      // 1/3, and half of the other 2/3 each.
      if (!comment || random(3) === 0) {
        workspace.change(() => workspace.new_comment().update({ text: `note ${random(10)}` }));
      } else if (random(2)) {
        comment.update({ expanded: !comment.get_record().expanded });
      } else {
        comment.dispose();
      }
    },
    undo: () => workspace.undo(),
    redo: () => workspace.undo(true),
    /** The other editor changes the scripts while a block is being dragged here. */
    both_at_once: () => {
      const mine = workspace;
      const before = stored();
      const ops: BlockOp[] = [];
      // While this list exists, operations still change the document but are collected here
      // instead of being told.
      held_back = ops;
      workspace = editors.find((editor) => editor.workspace !== mine)?.workspace ?? mine;
      edits[pick(['create', 'connect', 'unplug', 'remove', 'field', 'press', 'state']) ?? '']?.();
      held_back = undefined;
      const theirs = workspace;
      workspace = mine;
      const after = stored();
      // Back to the scripts that this editor still shows, so that its own edit starts from them.
      // The earlier document is intact because `json1.apply` does not change it in place.
      documents[entity] = before;
      const drag = open_transaction();
      edits[pick(['create', 'connect', 'unplug', 'remove']) ?? '']?.();
      // The other's result arrives while the drag is open, the document first, as the adapter
      // expects. `held_back` is unset by now, so what `commit` sends is told to the other editor
      // at once.
      documents[entity] = after;
      tell_others(theirs, ops);
      drag.commit();
      // The two edits are mixed in the document, so no earlier step of either editor has an exact
      // state to return to.
      for (const editor of editors) note_foreign_changes(editor.workspace);
    },
    switch_entity: () => {
      entity = pick(ENTITIES) ?? entity;
      show_entity();
    },
    switch_editor: () => {
      workspace = pick(editors)?.workspace ?? workspace;
    },
  };
  // Building is favoured, or there would be little to edit: create and connect each have 3 chances
  // in 19, undo has 2.
  const names = [...Object.keys(edits), 'create', 'create', 'connect', 'connect', 'undo'];

  const log: string[] = [];
  for (let step = 0; step < 400; step += 1) {
    const name = pick(names) ?? '';
    log.push(name);
    const context = `SEED=${seed}, step ${step}: ${log.slice(-6).join(', ')}`;
    const before = stored();
    // Looked up before the edit runs, because the undo itself changes the stacks.
    const undone = name === 'undo' && workspace.get_undo_stack().at(-1);
    const redone = name === 'redo' && workspace.get_redo_stack().at(-1);
    try {
      edits[name]?.();
    } catch (error) {
      throw new Error(context, { cause: error });
    }
    const last = workspace.get_undo_stack().at(-1);
    if (undone) {
      expect(stored(), context).toEqual((states.get(undone) ?? { before: stored() }).before);
    } else if (redone) {
      expect(stored(), context).toEqual((states.get(redone) ?? { after: stored() }).after);
    } else if (last && !states.has(last)) {
      states.set(last, { before, after: stored() });
    }
    // Holds for both editors after each step, also for the one that only received the change.
    for (const editor of editors) expect(reread(editor.workspace), context).toEqual(stored());
  }
});
