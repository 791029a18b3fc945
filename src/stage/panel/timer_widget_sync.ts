import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_stage_facade } from '../facade/stage_facade.ts';

const TIMER_BLOCKS = ['show_hide_timer', 'set_timer_state', 'get_timer'];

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
  const uses_timer = editor_parts.uses_blocks?.(TIMER_BLOCKS);
  if (uses_timer === undefined) return;
  const stage = get_stage_facade();
  if (!uses_timer) {
    if (has_timer_record()) project_doc_ops.timer.remove_timer();
    return;
  }
  if (!running) {
    stage.set_timer_visibility(true);
    return;
  }
  if (stage.is_timer_visible()) stage.set_timer_fixed();
  ensure_timer_widget();
}
