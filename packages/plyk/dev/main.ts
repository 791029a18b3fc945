/*
 * Starts the page's block editor and connects it to the buttons, the data view and the benchmark.
 * Texts and block types are registered first, because the toolbox and the sample scripts name
 * those types. Then the workspace is injected, filled with the samples and given an empty undo
 * history. Everything runs once at module load, so the order of statements is the order of setup.
 */
import { init_basic_blocks, init_extensions, Plyk, ProcedureManager, register_procedure_blocks } from '#plyk';
import { make_bench } from './bench.ts';
import { define_sample_blocks, toolbox_xml } from './sample_blocks.ts';
import { sample_scripts } from './sample_scripts.ts';

Object.assign(Plyk.Msg, {
  CONTROL_HUE: Plyk.theme.block_color('CONTROL_HUE').fill,
  CONTROLS_IF_MSG_IF: 'if',
  CONTROLS_IF_MSG_ELSEIF: 'else if',
  CONTROLS_IF_MSG_ELSE: 'else',
  SAY_SOMETHING: 'Say something...',
  COPY_AND_PASTE: 'Copy and paste',
  DUPLICATE_BLOCK: 'Copy',
  ADD_COMMENT: 'Add comment',
  REMOVE_COMMENT: 'Delete comment',
  COLLAPSE_BLOCK: 'Fold',
  EXPAND_BLOCK: 'Unfold',
  DELETE_BLOCK: 'Delete',
  PASTE: 'Paste',
  CLEAN_UP: 'Clean up',
  COPY_ALL: 'Copy %1 blocks',
  DELETE_X_BLOCKS: 'Delete %1 blocks',
  DELETE_ALL_BLOCKS: 'Delete all %1 blocks?',
  GLOBAL_COMMENT: 'Add a note',
  BLUE_COMMENT: 'Blue',
  GREEN_COMMENT: 'Green',
  YELLOW_COMMENT: 'Yellow',
  RED_COMMENT: 'Red',
  DELETE_COMMENT: 'Delete',
  TEXT_JOIN_TITLE_HEAD: 'join',
  TEXT_JOIN_TITLE_TAIL: '',
  PROCEDURES_DEFNORETURN_TITLE: 'define',
  PROCEDURES_DEFNORETURN_PROCEDURE: 'my_function',
  PROCEDURES_DEFRETURN_RETURN: 'return',
});
init_extensions(Plyk);
init_basic_blocks(Plyk);
define_sample_blocks();

// There is only one entity here, so no other scripts have to follow.
const procedures = new ProcedureManager(() => []);
register_procedure_blocks(
  Plyk,
  procedures,
  async (id) => prompt('Name of the function', procedures.get_procedure_by_def(id)?.name) ?? '',
  async () => {
    // Cancel gives null and a blank entry gives an empty string; both end as undefined, so a
    // parameter needs at least one character.
    const param_name = prompt('Name of the parameter');
    return param_name ? { param_name } : undefined;
  },
);

/**
 * Throws instead of returning null, so the handlers below need no check. A page without #undo
 * stops the module there, before plyk_bench reaches the window.
 */
const find = (selector: string) => {
  const element = document.querySelector<HTMLElement>(selector);
  if (!element) throw new Error(`The page lacks ${selector}`);
  return element;
};

/**
 * The notch option only asks whether the query has the key: ?notch and ?notch=0 both turn it on.
 */
const workspace = Plyk.inject('#workspace', {
  toolbox: toolbox_xml,
  zoom: { startScale: 0.9, minScale: 0.45, maxScale: 1.8, scaleSpeed: 1.2 },
  notch: new URLSearchParams(location.search).has('notch'),
  grid: { spacing: 30, step: 4 },
  delete_area_margin: [0, 16, 0, 16],
  tooltip: true,
});

procedures.register_default_procedure_events(workspace);
// The functions of the workspace stand below the steps that are always there.
workspace.register_toolbox_category_callback('steps', () => [
  ...(workspace.get_toolbox()?.get_selected()?.blocks ?? []),
  ...procedures.get_all_procedures_xml(),
]);
workspace.svg_root.setAttribute('enable-animation', 'true');

const show_data = () => {
  find('#data').textContent = JSON.stringify(Plyk.json.workspace_to_json(workspace), null, 1);
};
// Added before the load below, so patches reported during it reach the data view as well.
workspace.add_patch_listener(show_data);
Plyk.xml.dom_to_workspace(Plyk.xml.text_to_dom(sample_scripts), workspace);
// Loading the samples must not be a step that the undo button can take back.
workspace.clear_undo();

find('#undo').onclick = () => workspace.undo();
find('#redo').onclick = () => workspace.undo(true);
find('#smaller').onclick = () => workspace.zoom_by(-1);
find('#larger').onclick = () => workspace.zoom_by(1);

// Tests and benchmarks of this page talk to the engine itself.
Object.assign(window, { Plyk, workspace, plyk_bench: make_bench(workspace) });
