/**
 * Tells browser, system and device type from the navigator's user agent and platform. Both are
 * read afresh at each call, and the more specific questions build on a few pattern matches.
 */
const agent = () => navigator.userAgent;
const platform = () => navigator.platform;

/**
 * Takes the pattern's first group as a number, or false without a match.
 */
const number_after = (pattern: RegExp) => {
  const found = agent().match(pattern);
  return found ? Number(found[1]) : false;
};

/** Chrome also names Safari, and Edge names both. */
export const get_browser = () => ['Edge', 'Chrome', 'Safari'].find((name) => agent().includes(name)) ?? 'Other';

export const is_chrome = () => get_browser() === 'Chrome';
export const is_safari = () => get_browser() === 'Safari';

/**
 * Edge gets a number here too: 'Chrome/64.0.3282.140' gives 64.
 */
export const chrome_version = () => number_after(/Chrom(?:e|ium)\/(\d+)\./);
export const safari_version = () => (is_safari() ? number_after(/Version\/(\d+)/) : 0);

/** The version of Windows NT; nothing elsewhere. */
function windows_version() {
  // 'Windows NT 6.1' gives the family 'NT' and the version '6.1'.
  const [, family, version] = agent().match(/Win(?:dows )?([^do]{2}) ?(\d+\.\d+)/) ?? [];
  return platform().startsWith('Win') && family === 'NT' ? Number(version) : undefined;
}

export const is_windows_xp = () => windows_version() === 5.1;
/**
 * Windows 7 is NT 6.1, and 61 is not above 61; NT 10.0 gives 100, and no Windows gives 0.
 */
export const is_after_windows_7 = () => (windows_version() ?? 0) * 10 > 61;
export const is_win32 = () => platform().toLowerCase().includes('win32');
export const is_linux = () => platform().toLowerCase().includes('linux');
export const is_mac = () => platform().startsWith('Mac');

const is_ios = () => /iPhone|iPad|iPod/.test(agent());

/** "pc" for computers, "ios" for Apple's phones and tablets, "android" for the others. */
export const os_kind = () => (is_ios() ? 'ios' : /Android/.test(agent()) ? 'android' : 'pc');
export const is_mobile = () => os_kind() !== 'pc';

/** Answers a running program's questions about the device. */
export const detector_tools = {
  // An Android tablet leaves out 'Mobile'. An iPad's agent has it, but without 'Android' before
  // it, so neither is a phone.
  is_phone: () => /iPhone|iPod|Android.*Mobile/.test(agent()),
  is_pc: () => os_kind() === 'pc',
  is_tablet: () => (!detector_tools.is_phone() && agent().includes('Android')) || agent().includes('iPad'),
  get_device() {
    if (detector_tools.is_pc()) return 'PC';
    if (detector_tools.is_phone()) return 'Phone';
    return detector_tools.is_tablet() ? 'Pad' : 'Other';
  },
  is_apple: () => is_mac() || is_ios(),
};
