import { create_action } from '#app/store/actions.ts';

export const ESaveType = { NORMAL: 1, AUTO: 2 } as const;

export type SaveRequest = {
  /** Saves as a new work. */
  is_save_as?: boolean;
  /** Asked by the timed auto save, which keeps quiet. */
  is_timed_task?: boolean;
  show_toast_on_success?: boolean;
  /** The pending follow-up runs after success. */
  has_next_step?: boolean;
  /** Who asked; goes with the events that tell the outcome. */
  entry?: string;
  save_type?: (typeof ESaveType)[keyof typeof ESaveType];
};

/** Starts a save to the cloud; a newer request replaces one that still runs. */
export const action_send_save_request = create_action<SaveRequest>('save/save_request');
export const action_send_save_cancel_request = create_action('save/save_cancel_request');
/** The save has begun, or has come to its end in whatever way. */
export const action_set_is_saving_state = create_action('save/set_is_saving_state');
export const action_set_save_end_state = create_action('save/set_save_end_state');
/** How many resources there are to upload, and how many are done. */
export const action_set_save_resource_state = create_action<{ save_resource?: number; saved_resource?: number }>(
  'save/set_save_resource_state',
);
export const action_add_save_resource_state = create_action('save/add_save_resource');
