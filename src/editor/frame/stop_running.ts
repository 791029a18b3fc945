import { stop_if_running } from '#runtime/control/run_control.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

/** Brings the editor to rest before something else takes its place: no program runs, no actor is being changed. */
export function stop_running() {
  get_stage_facade().hide_editor();
  stop_if_running();
}
