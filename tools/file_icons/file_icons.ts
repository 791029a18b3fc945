// Draws the icons of the project files, the installer and the uninstaller: npx tsx tools/file_icons/file_icons.ts
import { writeFileSync } from 'node:fs';
import { chromium, type Page } from 'playwright-core';
import { find_chromium } from '../chromium.ts';
import { drawings } from './drawings.ts';

type Image = { size: number; png: Buffer };

const ICO_SIZES = [16, 24, 32, 48, 64, 256];
/** The type of each entry, by its width. */
const ICNS_TYPES = { 32: 'ic11', 64: 'ic12', 128: 'ic07', 256: 'ic08', 512: 'ic09' };

async function render(page: Page, svg: string, size: number): Promise<Image> {
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(`<style>body { margin: 0 } svg { display: block; width: 100%; height: 100% }</style>${svg}`);
  return { size, png: await page.screenshot({ omitBackground: true }) };
}

/** Windows: a directory of entries of 16 bytes, then the images, which must have 32 bits for each pixel. */
function ico(images: Image[]) {
  const directory = Buffer.alloc(6 + 16 * images.length);
  directory.writeUInt16LE(1, 2);
  directory.writeUInt16LE(images.length, 4);
  let offset = directory.length;
  images.forEach(({ size, png }, index) => {
    const entry = 6 + 16 * index;
    // A byte each; 0 stands for 256.
    directory.writeUInt8(size % 256, entry);
    directory.writeUInt8(size % 256, entry + 1);
    directory.writeUInt16LE(1, entry + 4);
    directory.writeUInt16LE(32, entry + 6);
    directory.writeUInt32LE(png.length, entry + 8);
    directory.writeUInt32LE(offset, entry + 12);
    offset += png.length;
  });
  return Buffer.concat([directory, ...images.map(({ png }) => png)]);
}

/** macOS: a type and a length before each image, and before all of them. */
function icns(images: (Image & { type: string })[]) {
  const chunk = (type: string, data: Buffer) => {
    const head = Buffer.alloc(8);
    head.write(type, 'latin1');
    head.writeUInt32BE(data.length + 8, 4);
    return Buffer.concat([head, data]);
  };
  return chunk('icns', Buffer.concat(images.map(({ type, png }) => chunk(type, png))));
}

const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage();
  for (const [name, drawing] of Object.entries(drawings)) {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="512" height="512" viewBox="0 0 512 512">${drawing}</svg>`;
    const save = (ending: string, data: string | Buffer) => writeFileSync(`main/icons/${name}.${ending}`, data);
    const for_windows = [];
    for (const size of ICO_SIZES) for_windows.push(await render(page, svg, size));
    save('ico', ico(for_windows));
    // Only Windows has an installer of ours.
    if (name.endsWith('Icon')) continue;
    const for_mac = [];
    for (const [size, type] of Object.entries(ICNS_TYPES))
      for_mac.push({ type, ...(await render(page, svg, Number(size))) });
    save('icns', icns(for_mac));
    save('svg', svg);
  }
} finally {
  await browser.close();
}
