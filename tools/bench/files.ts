// How quick large projects are: bringing old ones up to date, opening them, finding unsaved changes.

import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { median, tell } from './report.ts';

const ROUNDS = 5;

await build_all();
const folder = mkdtempSync(join(tmpdir(), 'bench-'));
await using services = await start_test_services(['build/page', 'build/dev', folder]);
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage();
  await page.goto(`${services.url}/dev/files/`);
  await page.waitForFunction(() => window.files_bench !== undefined);
  const [migrations, comparisons, loads]: [number[], number[], number[]] = [[], [], []];
  for (let round = 0; round < ROUNDS; round += 1) {
    migrations.push(await page.evaluate(() => window.files_bench.migrate(10_000)));
    comparisons.push(await page.evaluate(() => window.files_bench.compare()));
  }
  const large_file = await page.evaluate(() => window.files_bench.large_file());
  writeFileSync(join(folder, 'large.tpx4'), large_file);
  for (let round = 0; round < ROUNDS; round += 1) {
    const editor = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    const asked = editor.waitForRequest(`${services.url}/large.tpx4`);
    await editor.goto(`${services.url}/?tpx_url=${services.url}/large.tpx4`);
    await asked;
    const start = performance.now();
    await editor.locator('#loader').waitFor({ state: 'detached' });
    loads.push(performance.now() - start);
    await editor.close();
  }
  tell('files', 'bring 10,000 blocks of version 11 up to date', median(migrations));
  tell('files', 'find unsaved changes, 300 images', median(comparisons));
  tell('files', 'open 300 images', median(loads), `${(large_file.length / 1e6).toFixed(0)} MB`);
} finally {
  await browser.close();
  rmSync(folder, { recursive: true });
}
