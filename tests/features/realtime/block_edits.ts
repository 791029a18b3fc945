import { apply_ops } from '#document/edit/doc_ops.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { open_document } from '#document/open_document.ts';
import type { DocPath } from '#document/store/doc_op.ts';
import {
  type Block,
  GlobalCommentPlugin,
  OTAdapter,
  Plyk,
  ProcedureManager,
  register_procedure_blocks,
  Workspace,
  type WorkspaceSvg,
} from '#plyk';
import { define_test_blocks } from '../../../packages/plyk/src/utils/test_support.ts';

const ignore = async () => undefined;

define_test_blocks();
register_procedure_blocks(Plyk, new ProcedureManager(ignore, ignore, ignore), ignore, ignore);

const NUMBER = "<shadow type='math_number'><field name='NUM'>1</field></shadow>";

/** What the toolbox gives a block beside its type. */
const CONTENT: Record<string, string> = {
  start_on_click: '',
  repeat_forever: '',
  self_go_forward: `<value name='steps'>${NUMBER}</value>`,
  wait: `<value name='time'>${NUMBER}</value>`,
  math_arithmetic: `<value name='A'>${NUMBER}</value><value name='B'>${NUMBER}</value>`,
  procedures_2_defnoreturn: "<field name='NAME'>jump</field>",
  procedures_2_callnoreturn: "<mutation name='jump'/><field name='NAME'>jump</field>",
};

/** The few actors and scenes in whose scripts friends meet. */
function some_entities() {
  const { scenes, actors } = open_document().theatre;
  return [...Object.values(scenes).slice(0, 1), ...Object.values(actors).slice(0, 2)];
}

/** Makes one edit in a workspace, as the page does, with one of a few blocks. `random` gives a number below another. */
export function random_script_edits(random: (below: number) => number) {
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

  function create(id: string, workspace: Workspace) {
    const type = pick(Object.keys(CONTENT));
    const text = `<block type='${type}' id='${id}' x='${place()}' y='${place()}'>${CONTENT[type]}</block>`;
    const block = Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(text), workspace);
    if (random(2)) connect(block, workspace);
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

  function edit_blocks() {
    const { id: entity_id, path } = pick_scripts();
    const workspace = new Workspace();
    Plyk.mainWorkspace = workspace as WorkspaceSvg;
    const adapter = new OTAdapter(
      () => some_entities().find(({ id }) => id === entity_id)?.block_data_json ?? expect_scripts(),
      (ops) => apply_ops(...ops.map((op) => [...path, ...op])),
    );
    adapter.register_plugins([new GlobalCommentPlugin()]);
    adapter.start();
    // Shows the stored scripts, and settles what is wrong with them.
    adapter.decompose_and_transform_op([]);
    const id = `block ${random(8)}`;
    const block = workspace.get_block_by_id(id);
    workspace.change(() => (block ? change(block, workspace) : create(id, workspace)));
  }

  return { pick_scripts, edit_blocks };
}

const expect_scripts = () => {
  throw new Error('The actor or scene is gone.');
};
