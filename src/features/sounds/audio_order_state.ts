import { create_action, create_reducer } from '#app/store/actions.ts';

export const action_update_audio_order = create_action<string[]>('tavlon/audio_order/update_order');

/** Ids of the sounds as the panel shows them. */
export const audio_order_state = create_reducer<string[]>([], (on) => {
  on(action_update_audio_order, (_, order) => order);
});
