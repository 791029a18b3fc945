import { on_action } from '#app/store/on_action.ts';
import { action_switch_mode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

/** A class sees other things on the stage than its teacher does. */
export function stage_reload_saga() {
  on_action(action_switch_mode, () => {
    get_stage_facade().clear();
    get_stage_facade().load_stage_from_state();
  });
}
