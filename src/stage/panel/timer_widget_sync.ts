import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { TIMER_BLOCKS, workspaces_use_block_types } from '#document/references/block_data_references.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_stage_facade } from '../facade/stage_facade.ts';

const has_timer_record = () => Object.keys(project_doc_adapter.getDoc()?.theatre.timer ?? {}).length > 0;

/** Shows the timer, and gives the project one, when it has neither. */
export function ensure_timer_widget() {
  const stage = get_stage_facade();
  if (stage.is_timer_visible() || has_timer_record()) return;
  stage.set_timer_visibility(true);
  project_doc_ops.timer.add_timer(stage.get_default_timer_position(), 1);
}

/** Brings the timer in line with the scripts: at a start, and with `running` false at a stop and before a save. */
export function sync_timer_widget(running = true) {
  const stage = get_stage_facade();
  // Also blocks that no hat starts count: the timer keeps its place and size while a script is being built.
  if (!workspaces_use_block_types([], TIMER_BLOCKS)) {
    if (has_timer_record()) project_doc_ops.timer.remove_timer();
    return;
  }
  if (!running) {
    // Shown anew, it would fall out of the hand that moves it while the clock saves.
    if (!stage.is_timer_visible()) stage.set_timer_visibility(true);
    return;
  }
  ensure_timer_widget();
  if (stage.is_timer_visible()) stage.set_timer_fixed();
}
