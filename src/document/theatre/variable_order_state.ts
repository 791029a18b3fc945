import { create_reducer } from '#app/store/actions.ts';
import { action_update_variable_order } from './variable_actions.ts';

export const variable_order_state = create_reducer<string[]>([], (on) => {
  on(action_update_variable_order, (_, order) => order);
});
