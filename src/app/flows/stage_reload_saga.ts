import { takeLatest } from 'typed-redux-saga';
import { editor_parts } from '#document/editor_parts.ts';
import { action_switch_mode } from '#editor/frame/switch_mode_dialog_states.ts';

/** A class sees other things on the stage than its teacher does. */
export function* stage_reload_saga() {
  yield* takeLatest(action_switch_mode.match, () => {
    editor_parts.stage?.clear();
    editor_parts.stage?.load_stage_from_state();
  });
}
