/*
 * Starts the editor twice with one browser profile and spoils the cached scripts on disk in
 * between. The second start has to reach the main container all the same. The browser must be
 * closed while the files are changed, so `open` launches a new one on the same folder each time.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { start_test_services } from '../../services/testing.ts';
import { find_headless_chromium } from '../../tools/chromium.ts';
import { WAIT_LIMIT } from '../support/limits.ts';

/** Overwrites a part of each built script that the browser keeps. */
function damage_scripts(profile: string) {
  const names = readdirSync(profile, { recursive: true, encoding: 'utf8' });
  const damaged = names.filter((name) => {
    if (!/CacheStorage.*_0$/.test(name)) return false;
    const file = join(profile, name);
    const content = readFileSync(file);
    // The start of a cache file holds the address it was stored under. Latin-1 turns each byte
    // into one character, so binary content cannot upset the search.
    const is_script = /\/assets\/[\w.-]+\.js/.test(content.toString('latin1', 0, 500));
    // Blanks 99 bytes from the middle and keeps the length: in a file of 1000 bytes, bytes 500 to
    // 598 become spaces. `fill` changes the buffer in place and returns it.
    if (is_script) writeFileSync(file, content.fill(' ', content.length >> 1, (content.length >> 1) + 99));
    return is_script;
  });
  return damaged.length;
}

test('a start gets from the server what is damaged in the cache', async () => {
  await using services = await start_test_services();
  const profile = mkdtempSync(join(tmpdir(), 'profile-'));
  onTestFinished(() => rmSync(profile, { recursive: true, force: true }));
  async function open() {
    const context = await chromium.launchPersistentContext(profile, { executablePath: find_headless_chromium() });
    context.setDefaultTimeout(WAIT_LIMIT);
    const page = await context.newPage();
    await page.goto(services.url);
    await page.locator('#tavlon_main_container').waitFor({ state: 'attached' });
    return { page, context };
  }
  const { page, context } = await open();
  // The cache is filled in the background, so closing before the page itself is found there could
  // leave too little to damage.
  await expect.poll(() => page.evaluate(async () => Boolean(await caches.match('./')))).toBe(true);
  await context.close();
  expect(damage_scripts(profile)).toBeGreaterThan(10);
  await (await open()).context.close();
});
