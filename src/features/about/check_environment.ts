import { get_client_config } from '#app/config/client_config.ts';
import { chrome_version, is_after_windows_7, is_chrome, is_mac, is_windows_xp } from '#app/device/device_detect.ts';
import { judge_browser, judge_network, judge_system, judge_webgl, type SystemKind } from './environment_judges.ts';

const TEST_IMAGE_BYTES = 1_048_576;
const PATIENCE = 16_000;

/** In kB/s; 0 without a connection, -1 when the image does not come in time. */
async function measure_network_speed(): Promise<number> {
  // Services on this machine answer without a network too.
  if (!navigator.onLine) return 0;
  const began = Date.now();
  const image = new Image();
  return new Promise((tell) => {
    image.onload = () => tell(Math.floor(TEST_IMAGE_BYTES / Math.max(1, Date.now() - began)));
    image.onerror = () => tell(0);
    setTimeout(tell, PATIENCE, -1);
    image.src = `${get_client_config().cdn_path}/application/detect/detect_new.jpg?${began}`;
  });
}

/** WebGL that is drawn without a graphics card is too slow to count. */
function test_webgl(): boolean {
  try {
    const wishes: WebGLContextAttributes = { stencil: true, failIfMajorPerformanceCaveat: true };
    const context = document.createElement('canvas').getContext('webgl', wishes);
    const has_stencil = context?.getContextAttributes()?.stencil === true;
    context?.getExtension('WEBGL_lose_context')?.loseContext();
    return has_stencil;
  } catch {
    return false;
  }
}

function get_system_kind(): SystemKind {
  if (is_mac()) return 'MAC';
  if (is_windows_xp()) return 'XP';
  return is_after_windows_7() ? 'WIN7_HIGHER' : 'ELSE';
}

/** By check, in the order in which they are shown. */
export const check_environment = async () => ({
  network: judge_network(await measure_network_speed()),
  browser: judge_browser((is_chrome() && chrome_version()) || 0),
  webgl: judge_webgl(test_webgl()),
  system: judge_system(get_system_kind(), navigator.userAgent),
});
