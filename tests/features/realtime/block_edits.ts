import { app_store } from '#app/store/app_store.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { set_up_blocks, small_project, speak } from '#blocks/definitions/testing/small_project.ts';
import { register_ws_pre_paste } from '#blocks/engine/arrivals/clipboard_parts.ts';
import { project_procedures } from '#blocks/engine/procedures/project_procedures.ts';
import { clear_references } from '#blocks/engine/references/block_references.ts';
import { get_workspace_ot_adapter, start_block_ot_adapter } from '#blocks/engine/workspace/workspace_ot_adapter.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import type { ReferenceKind } from '#document/references/entity_reference_fields.ts';
import type { DocPath } from '#document/store/doc_op.ts';
import type { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { en_US } from '#locales/en_US.ts';
import {
  type Block,
  type BlockDataJson,
  CALL_TYPES,
  forget_steps,
  Plyk,
  PROCEDURE_BLOCK_TYPES,
  register_procedure_blocks,
  type UndoStep,
  Workspace,
  type WorkspaceSvg,
} from '#plyk';
import '../../../packages/plyk/src/utils/test_support.ts';

const menu = (names: string[]) => [...names, '?'].map((name) => ({ type: 'basic' as const, text: name, value: name }));

speak(en_US, 'en');
set_up_blocks();
/** What the user answers when a function asks for a name. */
let typed_name = '';
register_procedure_blocks(
  Plyk,
  project_procedures,
  async () => typed_name,
  async () => ({ param_name: typed_name }),
);
set_block_data_provider({
  ...small_project,
  get_audio_dropdown: () => menu(open_document().audio_order),
  get_variables_dropdown: () => menu(open_document().variable_order),
  get_broadcasts: () => menu(Object.values(open_document().broadcasts).flat()),
});

const { DEF } = PROCEDURE_BLOCK_TYPES;
const TYPES = [
  'start_on_click',
  'repeat_forever',
  'self_go_forward',
  'wait',
  'math_arithmetic',
  'play_audio_2',
  'variables_set',
  'self_broadcast',
];

/** So few that deleted ones often come back. */
export const NAMES = [0, 1, 2, 3].map((number) => `name ${number}`);
const PARAMETERS = ['far', 'high', 'fast'];

/** What follows from the user's answer. */
const answered = () => new Promise(setImmediate);

/** So many that friends meet in them. */
const BLOCKS = 8;

/** The few actors and scenes in whose scripts friends meet. */
export function some_entities() {
  const { scenes, actors } = open_document().theatre;
  return [...Object.values(scenes).slice(0, 1), ...Object.values(actors).slice(0, 2)];
}

/** What one user can undo, by entity, and what others have changed there since the scripts were shown. */
export type History = Map<string, { undo: UndoStep[]; redo: UndoStep[]; changed: string[] }>;

/** Of the user with this store, from now on. */
export function start_history(store: ProjectDocAdapter): History {
  const history: History = new Map();
  store.register_subtree_effects({
    blocks(op, is_from_server) {
      if (!is_from_server) return;
      const [, , entity_id, , ...inner] = op;
      const steps = history.get(String(entity_id));
      if (inner.length === 1) history.delete(String(entity_id));
      else steps?.changed.push(...inner.slice(1, 3).map(String));
    },
  });
  store.observe({ edited() {}, replaced: () => history.clear() });
  return history;
}

type Clipboard = Parameters<WorkspaceSvg['set_clipboard_hooks']>[0];
let clipboard: Clipboard | undefined;

function note_functions({ theatre }: ProjectDocument) {
  project_procedures.clear();
  for (const { block_data_json } of Object.values({ ...theatre.scenes, ...theatre.actors }))
    project_procedures.load_from_json(block_data_json, false);
}

function new_workspace(entity_id: string) {
  const workspace = Object.assign(new Workspace(), {
    refresh_toolbox_selection() {},
    set_clipboard_hooks(hooks: Clipboard) {
      clipboard = hooks;
    },
  }) as Workspace as WorkspaceSvg;
  Plyk.mainWorkspace = workspace;
  project_procedures.register_default_procedure_events(workspace);
  start_block_ot_adapter(() => entity_id);
  return workspace;
}

/** As in the page, which has noted the functions of all scripts. */
export function show_scripts(entity_id: string, history: History): Workspace {
  note_functions(open_document());
  const workspace = new_workspace(entity_id);
  register_ws_pre_paste(workspace);
  const current_scene = open_document().theatre.scenes_order[0] ?? '';
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: entity_id, current_scene }));
  // Shows the stored scripts, and settles what is wrong with them.
  get_workspace_ot_adapter().decompose_and_transform_op([]);
  const steps = history.get(entity_id) ?? { undo: [], redo: [], changed: [] };
  history.set(entity_id, steps);
  const changed = steps.changed.splice(0);
  for (const stack of [steps.undo, steps.redo]) forget_steps(stack, changed);
  workspace.set_undo_stack(steps.undo);
  workspace.set_redo_stack(steps.redo);
  return workspace;
}

/** The page does so after each removal by its user. */
export function forget_removed(before: ProjectDocument) {
  const now = open_document();
  const records: [kind: ReferenceKind, before: object, now: object][] = [
    ['actor', before.theatre.actors, now.theatre.actors],
    ['scene', before.theatre.scenes, now.theatre.scenes],
    ['style', before.theatre.styles, now.theatre.styles],
    ['variable', before.variables, now.variables],
    ['audio', before.audio, now.audio],
  ];
  const removed = Object.values({ ...before.theatre.scenes, ...before.theatre.actors }).filter(
    ({ id }) => !now.theatre.scenes[id] && !now.theatre.actors[id],
  );
  if (removed.length > 0) {
    note_functions(before);
    const workspace = new_workspace('');
    for (const { block_data_json } of removed)
      for (const procedure of project_procedures.delete_from_json(block_data_json))
        project_procedures.update_callers_disabled(workspace, procedure);
  }
  Plyk.mainWorkspace = undefined;
  for (const [kind, old, left] of records)
    for (const id of Object.keys(old)) if (!(id in left)) clear_references(id, kind);
}

/** Makes one edit in a workspace, as the page does. `random` gives a number below another, `new_name` one for a block. */
export function random_script_edits(
  random: (below: number) => number,
  new_name: () => string,
  tell: (what: string) => void = () => {},
) {
  const pick = <T>(items: T[]) => items[random(items.length)] as T;
  const place = () => 1 + random(900);

  function connect(block: Block, workspace: Workspace) {
    const inside = new Set(block.get_descendants());
    const plug = block.output_connection ?? block.previous_connection;
    const sockets = workspace
      .get_all_blocks()
      .filter((other) => !other.is_shadow() && !inside.has(other))
      .flatMap((other) => other.get_child_connections());
    // A parameter in the head of its function gives way to nothing.
    const free = sockets.filter((socket) => plug && socket.fits(plug) && !socket.targetBlock()?.make_drag_copy);
    if (plug && free.length > 0) pick(free).connect(plug);
  }

  function create(element: Element, workspace: Workspace) {
    for (const [name, value] of Object.entries({ id: `block ${new_name()}`, x: place(), y: place() }))
      element.setAttribute(name, String(value));
    const block = Plyk.xml.dom_to_block(element, workspace);
    if (random(2)) connect(block, workspace);
  }

  const create_common = (workspace: Workspace) =>
    create(Plyk.xml.text_to_dom(get_block_xml_map().get(pick(TYPES)) ?? ''), workspace);

  /** A definition, or a call of any function in the project. */
  function create_of_function(workspace: Workspace) {
    const offered = project_procedures.get_all_procedures_xml();
    const element = random(3) ? pick(offered) : offered[0];
    if (element) create(element, workspace);
  }

  const pick_definition = (workspace: Workspace) => pick(workspace.get_all_blocks().filter(({ type }) => type === DEF));
  const pick_free = (names: string[], taken: string[]) => pick(names.filter((name) => !taken.includes(name)));

  async function rename_function(workspace: Workspace) {
    const name = pick_free(NAMES, project_procedures.get_occupied_procedure_names());
    if (!name) return;
    typed_name = name;
    pick_definition(workspace)?.get_field('NAME')?.show_editor();
    await answered();
  }

  async function add_parameter(workspace: Workspace) {
    const definition = pick_definition(workspace);
    const procedure = project_procedures.get_procedure_by_def(definition?.id ?? '');
    const name = procedure && pick_free(PARAMETERS, procedure.param_names);
    if (!name) return;
    typed_name = name;
    definition?.addMutation?.();
    await answered();
  }

  function remove_parameter(workspace: Workspace) {
    const definition = pick_definition(workspace);
    if (definition?.get_input('PARAMS0')) workspace.change(() => definition.removeMutation?.());
  }

  const get_calls = (workspace: Workspace) =>
    workspace.get_all_blocks().filter(({ type }) => CALL_TYPES.includes(type));

  /** A number that is nowhere else. */
  const new_number = () => String(7e6 + random(1e6));

  function fill_argument(workspace: Workspace) {
    const arguments_of = (call: Block) => call.inputList.filter(({ name }) => name.startsWith('ARG'));
    const value = pick(get_calls(workspace).flatMap(arguments_of))?.connection?.targetBlock();
    if (value?.is_shadow()) value.set_field_value('NUM', new_number());
  }

  const delete_function = (workspace: Workspace) => pick_definition(workspace)?.dispose();
  const delete_call = (workspace: Workspace) => pick(get_calls(workspace))?.dispose(random(2) === 1);

  /** What was copied may have been changed or deleted since, here or by others. */
  let copied: BlockDataJson | undefined;
  function copy(workspace: Workspace) {
    const block = pick(workspace.get_all_blocks().filter(({ type }) => type === DEF || CALL_TYPES.includes(type)));
    if (!block) return;
    copied = Plyk.json.block_to_json(block);
    clipboard?.copied(copied);
  }
  function paste(workspace: Workspace) {
    if (!copied) return;
    const scripts = Plyk.json.reset_element_ids(copied);
    workspace.change(() => {
      const pasted = clipboard?.pasted(scripts) ?? scripts;
      Plyk.json.json_to_workspace(pasted, workspace);
      for (const id of Object.keys(pasted.blocks)) {
        const block = workspace.get_block_by_id(id);
        if (block && !block.parent_block) block.move_to(place(), place());
      }
    });
  }

  function change(block: Block, workspace: Workspace) {
    const numbers = block
      .get_descendants()
      .flatMap(({ inputList }) => inputList.flatMap(({ fieldRow }) => fieldRow))
      .filter(({ name }) => name === 'NUM');
    pick([
      () => numbers.length > 0 && pick(numbers).set_value(new_number()),
      () => block.dispose(random(2) === 1),
      () => block.unplug(random(2) === 1),
      () => block.parent_block || block.move_to(place(), place()),
      () => connect(block, workspace),
      () => connect(block, workspace),
    ])();
  }

  /** The scripts of one of the entities, and where they are. */
  function pick_scripts() {
    const { id } = pick(some_entities());
    const path: DocPath = ['theatre', get_entity_kind(id), id, 'block_data_json'];
    return { id, path };
  }

  /** A workspace, unless others hold it. */
  function open_scripts(held: string[], history: History) {
    const { id } = pick_scripts();
    return held.includes(id) ? undefined : show_scripts(id, history);
  }

  function edit_blocks(held: string[], history: History) {
    const workspace = open_scripts(held, history);
    if (!workspace) return;
    const blocks = workspace.get_all_blocks().filter((block) => !block.is_shadow() && !block.make_drag_copy);
    workspace.change(() => {
      if (random(BLOCKS) < blocks.length) change(pick(blocks), workspace);
      else create_common(workspace);
    });
  }

  const undo = (workspace: Workspace) => workspace.undo();
  const redo = (workspace: Workspace) => workspace.undo(true);

  const function_edits: ((workspace: Workspace) => unknown)[] = [
    create_of_function,
    create_of_function,
    create_of_function,
    rename_function,
    rename_function,
    add_parameter,
    add_parameter,
    remove_parameter,
    fill_argument,
    delete_function,
    delete_call,
    copy,
    paste,
    undo,
    undo,
    undo,
    redo,
  ];

  async function edit_functions(held: string[], history: History) {
    const workspace = open_scripts(held, history);
    const edit = pick(function_edits);
    if (!workspace) return;
    tell(`    ${edit.name}`);
    await edit(workspace);
    await answered();
  }

  return { pick_scripts, edit_blocks, edit_functions };
}
