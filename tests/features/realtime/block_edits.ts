import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { set_up_blocks, small_project, speak } from '#blocks/definitions/testing/small_project.ts';
import { init_procedures, project_procedures } from '#blocks/engine/procedures/project_procedures.ts';
import { update_calls } from '#blocks/engine/procedures/update_calls.ts';
import { clear_references } from '#blocks/engine/references/block_references.ts';
import { get_workspace_ot_adapter, start_block_ot_adapter } from '#blocks/engine/workspace/workspace_ot_adapter.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import type { ReferenceKind } from '#document/references/entity_reference_fields.ts';
import type { DocPath } from '#document/store/doc_op.ts';
import { en_US } from '#locales/en_US.ts';
import {
  type Block,
  find_procedures,
  get_free_name,
  index_functions,
  Plyk,
  PROCEDURE_BLOCK_TYPES,
  Workspace,
  type WorkspaceSvg,
} from '#plyk';
import { add_parameter, remove_last_parameter } from '../../../packages/plyk/src/procedures/procedure_parameters.ts';
import '../../../packages/plyk/src/utils/test_support.ts';

const menu = (names: string[]) => [...names, '?'].map((name) => ({ type: 'basic' as const, text: name, value: name }));

speak(en_US, 'en');
set_up_blocks();
init_procedures();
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

/** So many that friends meet in them. */
const BLOCKS = 8;

/** The few actors and scenes in whose scripts friends meet. */
function some_entities() {
  const { scenes, actors } = open_document().theatre;
  return [...Object.values(scenes).slice(0, 1), ...Object.values(actors).slice(0, 2)];
}

/** As in the page, which has noted the functions of all scripts. */
function show_scripts(entity_id: string) {
  const { scenes, actors } = open_document().theatre;
  project_procedures.clear();
  for (const { block_data_json } of Object.values({ ...scenes, ...actors }))
    project_procedures.load_from_json(block_data_json, false);
  const workspace = Object.assign(new Workspace(), { refresh_toolbox_selection() {} });
  Plyk.mainWorkspace = workspace as Workspace as WorkspaceSvg;
  project_procedures.register_default_procedure_events(workspace);
  start_block_ot_adapter(() => entity_id);
  // Shows the stored scripts, and settles what is wrong with them.
  get_workspace_ot_adapter().decompose_and_transform_op([]);
  return workspace;
}

const functions_in = ({ theatre }: ProjectDocument) =>
  index_functions(
    Object.values({ ...theatre.scenes, ...theatre.actors }).flatMap(
      ({ block_data_json }) => find_procedures(block_data_json).procedures,
    ),
  );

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
  Plyk.mainWorkspace = undefined;
  update_calls(functions_in(now), functions_in(before));
  for (const [kind, old, left] of records)
    for (const id of Object.keys(old)) if (!(id in left)) clear_references(id, kind);
}

/** Makes one edit in a workspace, as the page does. `random` gives a number below another, `new_name` one for a block. */
export function random_script_edits(random: (below: number) => number, new_name: () => string) {
  const pick = <T>(items: T[]) => items[random(items.length)] as T;
  const place = () => 1 + random(900);

  function connect(block: Block, workspace: Workspace) {
    const inside = new Set(block.get_descendants());
    const plug = block.output_connection ?? block.previous_connection;
    const sockets = workspace
      .get_all_blocks()
      .filter((other) => !other.is_shadow() && !inside.has(other))
      .flatMap((other) => other.get_child_connections());
    const free = sockets.filter((socket) => plug && socket.fits(plug));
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

  /** As the page does once the user has typed another name. */
  function rename_function(workspace: Workspace) {
    const definition = pick(workspace.get_all_blocks().filter(({ type }) => type === DEF));
    if (!definition) return;
    const name = get_free_name(`name ${random(4)}`, new Set(project_procedures.get_occupied_procedure_names()));
    definition.set_field_value('NAME', name);
  }

  function change_parameters(workspace: Workspace) {
    const definition = pick(workspace.get_all_blocks().filter(({ type }) => type === DEF));
    if (!definition) return;
    if (random(3)) {
      add_parameter(definition, `far ${new_name()}`);
    } else if (definition.get_input('PARAMS0')) {
      remove_last_parameter(definition);
    }
  }

  function change(block: Block, workspace: Workspace) {
    const numbers = block
      .get_descendants()
      .flatMap(({ inputList }) => inputList.flatMap(({ fieldRow }) => fieldRow))
      .filter(({ name }) => name === 'NUM');
    pick([
      () => numbers.length > 0 && pick(numbers).set_value(String(random(99))),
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
  function open_scripts(held: string[]) {
    const { id } = pick_scripts();
    return held.includes(id) ? undefined : show_scripts(id);
  }

  function edit_blocks(held: string[]) {
    const workspace = open_scripts(held);
    if (!workspace) return;
    const blocks = workspace.get_all_blocks().filter((block) => !block.is_shadow());
    workspace.change(() => {
      if (random(BLOCKS) < blocks.length) change(pick(blocks), workspace);
      else create_common(workspace);
    });
  }

  function edit_functions(held: string[]) {
    const workspace = open_scripts(held);
    workspace?.change(() =>
      pick([create_of_function, create_of_function, rename_function, change_parameters])(workspace),
    );
  }

  return { pick_scripts, edit_blocks, edit_functions };
}
