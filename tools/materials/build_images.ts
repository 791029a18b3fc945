/** Writes the library's sprites and backgrounds, and their part of the catalogue. */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { find_chromium } from '../chromium.ts';
import { type Artwork, names_of } from './artwork.ts';
import { BACKGROUNDS } from './backgrounds/backgrounds.ts';
import { type CatalogueEntry, file_name_of, MATERIALS_FOLDER, type Names, write_catalogue } from './catalogue.ts';
import { background_svgs, sprite_svgs, ungroup } from './image_files.ts';
import { SPRITES } from './sprites/sprites.ts';
import { fill_thick_lines } from './thick_lines.ts';

type Render = (artwork: Artwork) => Promise<string[]>;

function frame_names_of({ title, frames, frame_titles }: Artwork): Names<string[]> {
  const in_language = (language: keyof Names) =>
    frame_titles?.map((frame_title) => names_of(frame_title)[language]) ??
    frames.map((_, i) => `${names_of(title)[language]}${language === 'en' ? ' ' : ''}${i + 1}`);
  return { zh: in_language('zh'), tw: in_language('tw'), en: in_language('en') };
}

async function write_artwork(folder: string, artwork: Artwork, render: Render): Promise<CatalogueEntry> {
  const names = names_of(artwork.title);
  const stem = `${folder}/${file_name_of(names)}`;
  const is_animated = artwork.frames.length > 1;
  const files = (await render(artwork)).map((svg, i) => {
    const file = is_animated ? `${stem}_${i + 1}.svg` : `${stem}.svg`;
    // "wx" fails where two materials have one name.
    writeFileSync(join(MATERIALS_FOLDER, file), fill_thick_lines(svg), { flag: 'wx' });
    return file;
  });
  return { names, files, frame_names: is_animated ? frame_names_of(artwork) : undefined };
}

async function write_folder(folder: string, filters: Record<string, Artwork[]>, render: Render) {
  rmSync(join(MATERIALS_FOLDER, folder), { recursive: true, force: true });
  mkdirSync(join(MATERIALS_FOLDER, folder), { recursive: true });
  const entries: Record<string, CatalogueEntry[]> = {};
  for (const [filter, artworks] of Object.entries(filters)) {
    entries[filter] = await Promise.all(artworks.map((artwork) => write_artwork(folder, artwork, render)));
    console.log(`${folder}, ${filter}: ${artworks.length}`);
  }
  return entries;
}

const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage();
  write_catalogue(
    'ROLE',
    await write_folder('sprites', SPRITES, async (sprite) => ungroup(page, await sprite_svgs(page, sprite))),
  );
  write_catalogue(
    'BACKGROUND',
    await write_folder('backgrounds', BACKGROUNDS, (background) => ungroup(page, background_svgs(background))),
  );
} finally {
  await browser.close();
}
