import { create_action } from '#app/store/actions.ts';
import type { SaveRequest } from '#document/save_request.ts';

/** Starts a save to the cloud. With `has_next_step` the pending follow-up runs after its success. */
export const action_send_save_request = create_action<SaveRequest & { has_next_step?: boolean }>('save/save_request');
/** Ends the uploads of the running save. */
export const action_send_save_cancel_request = create_action('save/save_cancel_request');
/** The save has begun, or has come to its end in whatever way. */
export const action_set_is_saving_state = create_action('save/set_is_saving_state');
export const action_set_save_end_state = create_action('save/set_save_end_state');
/** How many resources there are to upload, and how many are done. */
export const action_set_save_resource_state = create_action<{ save_resource?: number; saved_resource?: number }>(
  'save/set_save_resource_state',
);
export const action_add_save_resource_state = create_action('save/add_save_resource');
