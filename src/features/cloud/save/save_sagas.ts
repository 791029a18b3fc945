import { on_action } from '#app/store/on_action.ts';
import { take_next_step } from '#files/save/next_step_task.ts';
import { action_send_save_cancel_request, action_send_save_request } from '#files/save/save_actions.ts';
import { cancel_save, save_to_cloud } from './save_to_cloud.ts';

/** The way to a save for those who know only the store. */
export function save_sagas() {
  on_action(action_send_save_request, async ({ has_next_step, ...request }) => {
    const step = has_next_step ? take_next_step() : {};
    const work = await save_to_cloud(request);
    if (work) step.run?.(work);
    else step.on_error?.();
  });
  on_action(action_send_save_cancel_request, cancel_save);
}
