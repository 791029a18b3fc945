/** What follows in the editor from what happens in the block workspace. */
import { app_store } from '#app/store/app_store.ts';
import { clamp } from '#app/utils/numbers.ts';
import { added_categories } from '#blocks/toolbox/added_categories.ts';
import { get_extension_category_names } from '#blocks/toolbox/category_tables.ts';
import { set_flyout_block_defaults } from '#blocks/toolbox/flyout_defaults.ts';
import { show_extension_categories_of } from '#blocks/toolbox/show_extension_category.ts';
import { show_toolbox_menu } from '#blocks/toolbox/toolbox_menu_state.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { TIMER_BLOCKS } from '#document/references/block_data_references.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import {
  type BaseEvent,
  CreateEvent,
  DeleteEvent,
  I,
  Plyk,
  type ToolboxItem,
  UIEvent,
  type UndoStep,
  type WorkspaceSvg,
} from '#plyk';
import { show_drag_feedback } from '../drag/drag_feedback.ts';
import { max_scale, min_scale } from './scales.ts';
import { sync_undo_redo_state } from './undo_redo.ts';
import { report_category, report_menu_choices } from './usage_reports.ts';

let on_scale: ((scale: number) => void) | undefined;

/** Is told the new scale at every zoom. */
export function set_scale_change_hook(hook: typeof on_scale) {
  on_scale = hook;
}

const hide_block_error = () => editor_parts.block_errors.hide_block_error();

/** A trial run of one stack, and what it has shown. */
export function end_trial() {
  editor_parts.run_control.end_debug();
  hide_block_error();
}

const { UIEventType } = I;

const ui_reactions: Partial<Record<string, (event: UIEvent) => void>> = {
  [UIEventType.CLICK](event) {
    const block_id = event.get_block_id();
    if (block_id) editor_parts.run_control.debug_block_stack(block_id);
    else end_trial();
  },
  [UIEventType.CATEGORY_WILL_CHANGE](event) {
    const category = event.get_new_value() as ToolboxItem | null;
    const name = category?.get_name() ?? '';
    if (name === (project_doc_adapter.getDoc()?.extra?.current_toolbox ?? '')) return;
    if (category) set_flyout_block_defaults(category.blocks);
    project_doc_ops.toolbox.set_current_toolbox(name);
  },
  [UIEventType.CATEGORY](event) {
    hide_block_error();
    const name = (event.get_new_value() as ToolboxItem | null)?.get_name();
    if (!name) return;
    report_category(name);
  },
  [UIEventType.H_SCROLLBAR_SET]: end_trial,
  [UIEventType.V_SCROLLBAR_SET]: end_trial,
  [UIEventType.SCALE]: (event) => on_scale?.(clamp(Number(event.get_new_value()), min_scale, max_scale)),
};

function follow_creation(event: BaseEvent) {
  if (!(event instanceof CreateEvent)) return;
  const types = event.ids.map((id) => Plyk.mainWorkspace?.get_block_by_id(id)?.type ?? '');
  if (types.some((type) => TIMER_BLOCKS.includes(type))) editor_parts.show_stage_timer();
  // Their extension may have been taken out of the toolbox since.
  if (Plyk.events.is_undoing()) show_extension_categories_of(types);
}

/** A run drops the names that no block has from the scene's list. Undo may bring one back. */
function keep_broadcasts_listed({ blocks }: UndoStep['patch']) {
  const scripts = [...blocks].flatMap(([id, { after }]) => (after ? [[id, after.record] as const] : []));
  broadcast_manager.add_broadcast_from_json({ blocks: Object.fromEntries(scripts), connections: {}, comments: {} });
}

/** Each new workspace needs it. */
export function install_workspace_listeners(workspace: WorkspaceSvg) {
  const { UI, MOVE, CHANGE, DELETE, CREATE, START_DRAG } = I.BlockEventType;
  const on = workspace.add_event_listener.bind(workspace);
  on(UI, (event) => event instanceof UIEvent && ui_reactions[event.type]?.(event));
  for (const kind of [MOVE, CHANGE, DELETE, CREATE]) on(kind, sync_undo_redo_state);
  // The edit may have mended it.
  for (const kind of [MOVE, CHANGE, CREATE]) on(kind, hide_block_error);
  on(CREATE, follow_creation);
  on(START_DRAG, end_trial);
  on(DELETE, (event) => {
    end_trial();
    if (event instanceof DeleteEvent) editor_parts.block_errors.hide_block_error_notice(event.ids);
    // The guided tutorial needs its blocks.
    if (app_store.get_state().tutorial_state.guide_v2) workspace.undo();
  });
  workspace.add_patch_listener(keep_broadcasts_listed);
  show_drag_feedback(workspace);
  report_menu_choices(workspace);
  workspace.get_toolbox()?.tree.addEventListener('contextmenu', open_category_menu);
}

/** Extensions can be taken out of the toolbox again. */
function open_category_menu(event: MouseEvent) {
  event.preventDefault();
  const row = (event.target as Element).closest('.blocklyTreeRow');
  const name = row?.querySelector('.blocklyTreeLabel')?.textContent ?? '';
  if (!get_extension_category_names().includes(name) && !added_categories.entries.has(name)) return;
  app_store.dispatch(show_toolbox_menu({ x: event.pageX, y: event.pageY, current_category_name: name }));
}
