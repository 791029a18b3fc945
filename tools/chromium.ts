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

/** Sees to a Chromium and fonts for the tests; tells what to do where it may not install them. */
export function ready_chromium() {
  if (find_chromium() && has_chinese_font()) return true;
  if (process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
    console.log('Installing Chromium and fonts ...');
    const quiet = {
      stdio: ['ignore', 'ignore', 'inherit'] as const,
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    };
    spawnSync('apt-get', ['update', '-qq'], { ...quiet, stdio: [...quiet.stdio] });
    const packages = ['chromium', 'fontconfig', 'fonts-noto-cjk'];
    spawnSync('apt-get', ['install', '-qq', '--no-install-recommends', ...packages], {
      ...quiet,
      stdio: [...quiet.stdio],
    });
    if (find_chromium()) return true;
  }
  console.error(
    'The tests need Chromium and a font with Chinese characters, and may not install them here. ' +
      'Install both (on Debian, as root: apt-get install chromium fonts-noto-cjk; elsewhere: npx playwright-core install chromium), ' +
      'or name an installed Chromium in the variable CHROMIUM.',
  );
  return false;
}
