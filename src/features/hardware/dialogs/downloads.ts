/*
 * Picks the archive that suits the user's system and opens its URL, after checking that the
 * network is there. Failures end in a toast, not in an exception of their own. The dialogs ask the
 * two predicates first to decide which buttons to show.
 */
import { get_client_config } from '#app/config/client_config.ts';
import { is_linux, is_mac, is_win32, is_windows_xp } from '#app/device/device_detect.ts';
import { check_online } from '#app/http/check_online.ts';
import { open_url } from '#app/utils/navigation.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

/**
 * The name is appended as it is, so the configured folder has to end with a slash. The random
 * number makes each URL new, which keeps a cached archive from being served.
 */
const download = (name: string) =>
  open_url(`${get_client_config().hardware_downloads}${name}.zip?no_cache=${Math.random()}`);

export async function download_hardware_assistant() {
  if (!(await check_online(true))) show_error_toast('hardware/network_error');
  else if (is_mac()) download('维莫拉硬件助手_mac');
  else if (is_win32()) download(`维莫拉硬件助手_windows_${is_windows_xp() ? 'xp' : '32'}`);
  else show_error_toast(is_linux() ? 'hardware/arduino_noLinux' : 'hardware/arduino_noMobile');
}

/** The local services open the serial ports themselves, and have nothing to download. */
export const has_downloads = () => !get_client_config().uses_local_services;

/** Other systems bring their own. */
export const offers_usb_driver = () => has_downloads() && (is_mac() || is_win32());

export async function download_usb_driver() {
  // The button is offered only on macOS and Windows, so whatever is not a Mac here is Windows.
  if (await check_online(true)) download(is_mac() ? 'mac_driver' : 'win_driver');
  else show_error_toast('tpx_bundler/network_error');
}
