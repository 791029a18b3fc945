import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from 'playwright-core';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'microsoft-edge'];

const find_program = (names: string[]) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find(existsSync);

/** The path of an installed Chromium; nothing when there is none. */
export const find_chromium = () =>
  [process.env.CHROMIUM, find_program(NAMES), chromium.executablePath()].find((path) => path && existsSync(path));

const find_headless_shell = () => find_program(['chromium-headless-shell']);

/** A full Chromium renders a toolbar for every profile, even when headless: that costs more than opening the editor. */
export const find_headless_chromium = () =>
  (process.env.CHROMIUM ? undefined : find_headless_shell()) ?? find_chromium();

const has_chinese_font = () =>
  process.platform !== 'linux' || spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout?.trim();

/** Waits while the system installs something of its own, and asks again for what did not arrive. */
const APT = 'apt-get -qq -o DPkg::Lock::Timeout=120 -o Acquire::Retries=3';
const PACKAGES = 'chromium chromium-headless-shell fontconfig fonts-noto-cjk';
const INSTALL = `${APT} update; ${APT} install --no-install-recommends ${PACKAGES}`;

/** Sees to a Chromium and fonts for the tests; tells what to do where it may not install them. */
export function ready_chromium() {
  const is_ready = () => Boolean(find_chromium() && has_chinese_font());
  const may_install = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0;
  if (may_install && !(is_ready() && find_headless_shell())) {
    console.log('Installing Chromium and fonts ...');
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    spawnSync(INSTALL, { shell: true, stdio: ['ignore', 'ignore', 'inherit'], env, timeout: 15 * 60_000 });
  }
  if (is_ready()) return true;
  console.error(
    'The tests need Chromium and a font with Chinese characters, and may not install them here. ' +
      'Install both (on Debian, as root: apt-get install chromium chromium-headless-shell fonts-noto-cjk; elsewhere: npx playwright-core install chromium), ' +
      'or name an installed Chromium in the variable CHROMIUM.',
  );
  return false;
}
