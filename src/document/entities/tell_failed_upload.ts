import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

/**
 * Ends a command that adds images to the project. Where others work on the same project they are uploaded first, and
 * without the network nothing is added.
 */
export function tell_failed_upload(error: unknown) {
  console.error('The project has not been changed', error);
  show_error_toast('bad_network_notice');
}
