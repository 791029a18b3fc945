import { takeLatest } from 'typed-redux-saga';
import { action_switch_mode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

/** A class sees other things on the stage than its teacher does. */
export function* stage_reload_saga() {
  yield* takeLatest(action_switch_mode.match, () => {
    get_stage_facade().clear();
    get_stage_facade().load_stage_from_state();
  });
}
