import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

/** A search fails when its code or its worker cannot be fetched. */
export function tell_failure(error: unknown) {
  console.error(error);
  show_error_toast('bad_network_notice');
}
