/** Takes the user to a found block, and lets it pulse. */
import './block_focus.css';
import { colord } from 'colord';
import { get_select_workspace_service } from '#app/events/service_bus.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { scroll_block_into_view } from '#blocks/engine/workspace/scroll_block_into_view.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { is_held_by_other } from '#document/entities/workspace_lock.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { get_scene_id_by_entity_id } from '#document/theatre/theatre_selectors.ts';
import { type BlockSvg, Plyk, type WorkspaceSvg } from '#plyk';
import { stop_if_running } from '#runtime/control/run_control.ts';

const WAITING_JUMP = 'global_search_jump';
/** Px from the left edge of the view. */
const INDENT = 46;
/** So much of a block has to be seen beside the list of results, in px. */
const LEAST_SEEN = 160;

let focused: BlockSvg | undefined;

/** The block that pulses: the one found, or the folded block that holds it. */
export const get_focused_block_id = () => focused?.id;

export function remove_block_focus() {
  get_select_workspace_service().unsubscribe(WAITING_JUMP);
  focused?.svg_group.classList.remove('found-block', 'nested');
  focused = undefined;
}

export function jump_to_block(entity_id: string, block_id: string) {
  if (is_held_by_other(entity_id)) {
    app_store.dispatch(show_toast({ content: 'workspace/lock_search_warning', type: 'notice' }));
    return;
  }
  remove_block_focus();
  stop_if_running();
  const current_scene = get_scene_id_by_entity_id(app_store.get_state().theatre_state, entity_id);
  app_store.dispatch(action_select_entity({ current_entity: entity_id, current_scene }));
  const focus = () => focus_block(block_id);
  // The blocks of a large entity come a moment later.
  if (workspace_panel.get_current_workspace_data()?.entity_id === entity_id) focus();
  else get_select_workspace_service().subscribe(WAITING_JUMP, { callback: focus }, { once: true });
}

function outermost_folded(block: BlockSvg): BlockSvg {
  const around = block.get_collapsed_surround_parent();
  return around ? outermost_folded(around) : block;
}

/** The middle of the view, or of what a narrow one has free below the list of results. */
function find_free_height({ svg_root }: WorkspaceSvg) {
  const { left, top, height } = svg_root.getBoundingClientRect();
  const results = document.querySelector('.global-search')?.getBoundingClientRect();
  const covered = results && results.left < left + INDENT + LEAST_SEEN ? results.bottom - top : 0;
  return (covered + height) / 2;
}

function focus_block(block_id: string) {
  const workspace = Plyk.mainWorkspace;
  const found = workspace?.get_block_by_id(block_id);
  if (!workspace || !found) return;
  const block = outermost_folded(found);
  Plyk.utils.hide_chaff();
  const offset = { x: INDENT, y: find_free_height(workspace) };
  scroll_block_into_view(block.id, { type: 'px', offset, origin: 'corner' });

  const { h, s, v } = colord(block.get_colours().fill).toHsv();
  const { style, classList } = block.svg_group;
  style.setProperty('--found-colour', colord({ h, s: Math.min(100, s + 20), v: Math.max(0, v - 15) }).toHex());
  style.setProperty('--own-colour', block.get_colours().fill);
  classList.add('found-block');
  // A shadow would be lost on the block around it.
  classList.toggle('nested', block.get_surround_parent()?.is_wrap_shape() === false);
  focused = block;
}
