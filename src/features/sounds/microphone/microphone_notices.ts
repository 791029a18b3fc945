/** What to tell the user when the microphone cannot be opened: ids of the language pack's `audio` section. */
import { os_kind } from '#app/device/device_detect.ts';

/** Browsers take the microphone away from pages that came over plain HTTP. */
export const INSECURE_PAGE = 'insecure_page';

const name_of = (error: unknown) => (error instanceof Error ? error.name : String(error));
const is_refused = (name: string) => name === 'NotAllowedError' || name === 'PermissionDeniedError';
const is_missing = (name: string) => name === 'NotFoundError' || name === 'DevicesNotFoundError';

function unsupported_meter_notice() {
  if (!isSecureContext) return INSECURE_PAGE;
  const agent = navigator.userAgent;
  if (agent.includes('MicroMessenger')) return 'voice_detection/ios_wechat_error';
  const is_old_ios = os_kind() === 'ios' && Number(/ OS (\d+)/.exec(agent)?.[1] ?? 0) < 11;
  return is_old_ios ? 'voice_detection/ios_version_error' : 'voice_detection/no_supported_error';
}

/** An error without a text of its own is told by its name. */
export function meter_notice(error: unknown) {
  const name = name_of(error);
  if (name === 'NotSupportedError') return unsupported_meter_notice();
  if (is_refused(name)) return `voice_detection/${os_kind()}_permission_error`;
  return is_missing(name) ? 'voice_detection/not_found_error' : name;
}

export function recorder_notice(error: unknown) {
  const name = name_of(error);
  if (name === 'NotSupportedError' && !isSecureContext) return INSECURE_PAGE;
  if (is_missing(name)) return 'record_error/device_error';
  return `record_error/${os_kind()}_${is_refused(name) ? 'permission_error' : 'other_case'}`;
}
