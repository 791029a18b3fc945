/*
 * Feeds platform and user-agent pairs through the detection functions and compares browser, kind
 * of system, device type and versions. The functions read navigator at each call, so a stub set
 * after the import still takes effect.
 */
import { afterEach, expect, test, vi } from 'vitest';
import * as device from './device_detect.ts';

afterEach(() => vi.unstubAllGlobals());

const webkit = 'AppleWebKit/537.36 (KHTML, like Gecko)';
/**
 * Each entry is the platform first, then the user agent, in the order in which the test unpacks
 * them.
 */
const agents = {
  mac_chrome: ['MacIntel', `Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) ${webkit} Chrome/120.0.0.0 Safari/537.36`],
  edge: [
    'Win32',
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webkit} Chrome/64.0.3282.140 Safari/537.36 Edge/17.17134`,
  ],
  windows_7: ['Win32', `Mozilla/5.0 (Windows NT 6.1) ${webkit} Chrome/109.0.0.0 Safari/537.36`],
  windows_xp: ['Win32', `Mozilla/5.0 (Windows NT 5.1) ${webkit} Chrome/49.0.2623.112 Safari/537.36`],
  ipad: [
    'iPad',
    'Mozilla/5.0 (iPad; CPU OS 12_2 like Mac OS X) AppleWebKit/605.1.15 Version/12.1 Mobile/15E148 Safari/604.1',
  ],
  android_tablet: ['Linux armv8l', `Mozilla/5.0 (Linux; Android 12; SM-X906C) ${webkit} Chrome/99.0.0.0 Safari/537.36`],
  android_phone: [
    'Linux armv8l',
    `Mozilla/5.0 (Linux; Android 12; Pixel 6) ${webkit} Chrome/99.0.0.0 Mobile Safari/537.36`,
  ],
} as const;

// A missing Chrome version is false, while a missing Safari version is 0. The last column names
// the one system check that holds, or undefined when none does.
test.each([
  ['mac_chrome', 'Chrome', 'pc', 'PC', 120, 0, 'mac'],
  ['edge', 'Edge', 'pc', 'PC', 64, 0, 'after Windows 7'],
  ['windows_7', 'Chrome', 'pc', 'PC', 109, 0, undefined],
  ['windows_xp', 'Chrome', 'pc', 'PC', 49, 0, 'Windows XP'],
  ['ipad', 'Safari', 'ios', 'Pad', false, 12, undefined],
  ['android_tablet', 'Chrome', 'android', 'Pad', 99, 0, undefined],
  ['android_phone', 'Chrome', 'android', 'Phone', 99, 0, undefined],
] as const)('%s is %s on %s, a %s', (name, browser, kind, type, chrome, safari, system) => {
  const [platform, userAgent] = agents[name];
  vi.stubGlobal('navigator', { platform, userAgent });
  expect([device.get_browser(), device.os_kind(), device.detector_tools.get_device()]).toEqual([browser, kind, type]);
  expect([device.chrome_version(), device.safari_version()]).toEqual([chrome, safari]);
  const systems = {
    mac: device.is_mac(),
    'Windows XP': device.is_windows_xp(),
    'after Windows 7': device.is_after_windows_7(),
  };
  // Collecting the names of all checks that hold also catches two being true at once; Windows 7
  // must give an empty list, being neither XP nor later.
  expect(Object.entries(systems).flatMap(([name, holds]) => (holds ? [name] : []))).toEqual(system ? [system] : []);
});
