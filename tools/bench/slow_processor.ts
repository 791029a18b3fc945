// How long a computer with a processor four times slower takes to start the editor and to open a large Scratch file. The
// figures count in times of a fixed piece of work on the same page, so that they compare from machine to machine.
import { strToU8, zipSync } from 'fflate';
import { chromium, type Page } from 'playwright-core';
import { block_map, op } from '#features/scratch/testing/sb3_blocks.ts';
import { start_test_services } from '../../services/testing.ts';
import { button, choose_in_menu } from '../../tests/support/editor.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { median, tell } from './report.ts';

const ROUNDS = 3;
const SLOWER = 4;

/** 5,000 blocks and 240 images. */
function large_file() {
  const files: Record<string, Uint8Array> = {};
  const sprites = Array.from({ length: 16 }, (_, sprite) => {
    const scripts = Array.from({ length: 39 }, (_, at) => [
      op('event_whenflagclicked'),
      ...Array.from({ length: 7 }, (_, step) => op('motion_movesteps', { STEPS: at + step })),
    ]);
    const costumes = Array.from({ length: 15 }, (_, at) => {
      const assetId = `${sprite}_${at}`;
      const shapes = Array.from({ length: 60 }, (_, i) => `<path fill="#${at}${i % 9}9" d="M${i} ${at}h90l9 70z"/>`);
      files[`${assetId}.svg`] = strToU8(
        `<svg xmlns="http://www.w3.org/2000/svg" width="160" height="120">${shapes.join('')}</svg>`,
      );
      return { name: assetId, assetId, dataFormat: 'svg' };
    });
    return { isStage: false, name: `Sprite ${sprite}`, costumes, blocks: block_map(...scripts) };
  });
  const project = { targets: [{ isStage: true, name: 'Stage' }, ...sprites] };
  return Buffer.from(zipSync({ 'project.json': strToU8(JSON.stringify(project)), ...files }));
}

/** The unit of the figures: objects, texts and sorting, as the editor has them. */
const time_fixed_work = (page: Page) =>
  page.evaluate(() => {
    const start = performance.now();
    for (let round = 0; round < 10; round++) {
      const records = Array.from({ length: 10_000 }, (_, id) => ({
        id: `${(id * 7919) % 10_007}`,
        values: [id, round],
      }));
      const copies: typeof records = JSON.parse(JSON.stringify(records));
      copies.sort((a, b) => (a.id < b.id ? -1 : 1));
    }
    return performance.now() - start;
  });

async function open_file(page: Page, buffer: Buffer) {
  await choose_in_menu(page, 'File', 'Scratch File');
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Open .sb3 File').click();
  await (await chooser).setFiles({ name: 'large.sb3', mimeType: 'application/zip', buffer });
  // From here on the page counts, not the way of the file to it.
  const start = performance.now();
  await page
    .locator('#content_entity')
    .getByText('Sprite 15', { exact: true })
    .waitFor({ state: 'attached', timeout: 0 });
  await page.locator('#loader').waitFor({ state: 'detached' });
  return performance.now() - start;
}

await build_all();
await using services = await start_test_services();
await using browser = await chromium.launch({ executablePath: find_chromium() });
const file = large_file();
const [starts, openings]: [number[], number[]] = [[], []];
for (let round = 0; round < ROUNDS; round++) {
  const context = await browser.newContext({ viewport: { width: 1366, height: 768 }, serviceWorkers: 'block' });
  const page = await context.newPage();
  await page.addInitScript("localStorage.setItem('language', 'en')");
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  await page.goto(services.url, { waitUntil: 'commit' });
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  const start = await page.evaluate(() => performance.now());
  const unit = await time_fixed_work(page);
  starts.push(start / unit);
  openings.push((await open_file(page, file)) / unit);
  await context.close();
}
tell('slow_processor', 'start', median(starts));
tell('slow_processor', 'open a Scratch file of 5,000 blocks and 240 images', median(openings));
