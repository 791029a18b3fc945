import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from 'playwright-core';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'microsoft-edge'];

/** The path of an installed Chromium; nothing when there is none. */
export function find_chromium() {
  const installed = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => NAMES.map((n) => join(folder, n)));
  return [process.env.CHROMIUM, ...installed, chromium.executablePath()].find((path) => path && existsSync(path));
}

const has_chinese_font = () =>
  process.platform !== 'linux' || spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout?.trim();

/** Waits while the system installs something of its own, and asks again for what did not arrive. */
const APT = 'apt-get -qq -o DPkg::Lock::Timeout=120 -o Acquire::Retries=3';
const INSTALL = `${APT} update; ${APT} install --no-install-recommends chromium fontconfig fonts-noto-cjk`;

/** Sees to a Chromium and fonts for the tests; tells what to do where it may not install them. */
export function ready_chromium() {
  const is_ready = () => Boolean(find_chromium() && has_chinese_font());
  if (is_ready()) return true;
  if (process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
    console.log('Installing Chromium and fonts ...');
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    spawnSync(INSTALL, { shell: true, stdio: ['ignore', 'ignore', 'inherit'], env, timeout: 15 * 60_000 });
    if (is_ready()) return true;
  }
  console.error(
    'The tests need Chromium and a font with Chinese characters, and may not install them here. ' +
      'Install both (on Debian, as root: apt-get install chromium fonts-noto-cjk; elsewhere: npx playwright-core install chromium), ' +
      'or name an installed Chromium in the variable CHROMIUM.',
  );
  return false;
}
