/** Writes the eight default covers, which are the default icons too: a library character before a background. */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import UPNG from 'upng-js';
import { find_chromium } from '../chromium.ts';
import { MATERIALS_FOLDER } from './catalogue.ts';

const FOLDER = 'resources/asset/covers';
const SIZE = 362;
const COVERS = [
  ['flower_meadow', 'cat_1'],
  ['outer_space', 'astronaut_1'],
  ['dinosaur_valley', 'dinosaur_1'],
  ['coral_reef_under_the_sea', 'dolphin'],
  ['fairy_tale_castle', 'dragon_1'],
  ['alien_planet', 'alien_1'],
  ['beach', 'dog_1'],
  ['cherry_blossom', 'bird_1'],
];

const data_url = (file: string) =>
  `data:image/svg+xml;base64,${readFileSync(join(MATERIALS_FOLDER, `${file}.svg`), 'base64')}`;

mkdirSync(FOLDER, { recursive: true });
const browser = await chromium.launch({ executablePath: find_chromium() });
const page = await browser.newPage({ viewport: { width: SIZE, height: SIZE } });
for (const [index, [background, sprite]] of COVERS.entries()) {
  await page.setContent(`
    <img src="${data_url(`backgrounds/${background}`)}" style="position: fixed; inset: 0; width: 100%; height: 100%; object-fit: cover">
    <img src="${data_url(`sprites/${sprite}`)}" style="position: fixed; left: 20%; top: 33%; width: 60%; height: 60%; object-fit: contain">`);
  const pixels = UPNG.toRGBA8(UPNG.decode(new Uint8Array(await page.screenshot()).buffer));
  writeFileSync(join(FOLDER, `${index + 1}.png`), new Uint8Array(UPNG.encode(pixels, SIZE, SIZE, 256)));
}
await browser.close();
