import { buffer } from 'node:stream/consumers';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { at_rest, double_click } from '../../support/browser.ts';

export type XY = [x: number, y: number];

export const painter_button = (page: Page, name: string) =>
  page.locator('.painter').getByRole('button', { name, exact: true });

export const read_theatre = (page: Page) =>
  page.evaluate('ot_adapter.getDoc().theatre') as Promise<ProjectDocument['theatre']>;

async function opened(page: Page) {
  await page.locator('#rootCanvas canvas').first().waitFor();
  await page.locator('.painter-loading').waitFor({ state: 'detached' });
}

export async function paint_new_sprite(page: Page) {
  await page.getByRole('button', { name: 'Add sprites', exact: true }).click();
  await page.getByRole('button', { name: 'Painter', exact: true }).click();
  await opened(page);
}

/** Shows the styles of the actor or the background on this card. */
export async function show_styles(page: Page, card: string) {
  await page.locator(card).first().click();
  await page.locator(card).first().getByRole('button', { name: 'Style' }).click();
  await page.locator('.style-image').first().waitFor();
}

export async function paint_style(page: Page, index = 0) {
  const image = page.locator('.style-image').nth(index);
  await image.hover();
  // Many children click twice: the second click must not be told that it comes too early.
  await double_click(image.locator('..').getByRole('button', { name: 'Painter' }));
  await opened(page);
  expect(await page.getByText('has not been loaded yet').count()).toBe(0);
}

export const style_urls = (page: Page) =>
  page.locator('.style-image img').evaluateAll((images) => images.map((image) => image.getAttribute('src') ?? ''));

export const svg_text = (url = '') => Buffer.from(url.replace('data:image/svg+xml;base64,', ''), 'base64').toString();

export async function confirm(page: Page) {
  await painter_button(page, 'Confirm').click();
  await page.locator('.painter').waitFor({ state: 'detached' });
}

/** The list of styles shows new images a moment after the painter has closed. */
export async function confirm_changes(page: Page, ...changed: number[]) {
  const before = await style_urls(page);
  await confirm(page);
  const find_changed = async () => (await style_urls(page)).flatMap((url, at) => (url === before[at] ? [] : at));
  await expect.poll(find_changed).toEqual(changed);
}

/** Where a point is in the page that is given from the canvas's centre. */
export async function on_canvas(page: Page, [x, y]: XY): Promise<XY> {
  await at_rest(page);
  const box = await page.locator('#rootCanvas').boundingBox();
  if (!box) throw new Error('There is no canvas.');
  return [box.x + box.width / 2 + x, box.y + box.height / 2 + y];
}

/** One point is a click. */
export async function drag(page: Page, start: XY, ...way: XY[]) {
  const [x, y] = await on_canvas(page, [0, 0]);
  await page.mouse.move(x + start[0], y + start[1]);
  await page.mouse.down();
  for (const point of way) await page.mouse.move(x + point[0], y + point[1], { steps: 3 });
  await page.mouse.up();
}

export async function import_file(page: Page, mimeType: string, content: string | Buffer) {
  await page
    .locator('.painter input[type=file]')
    .setInputFiles({ name: 'image', mimeType, buffer: Buffer.from(content) });
  await page.locator('.painter-loading').waitFor({ state: 'detached' });
}

export async function download(page: Page, type: 'PNG' | 'SVG' | 'GIF') {
  await double_click(page.locator('#painter-export-img .painter-choice'));
  await page.getByRole('menuitemradio', { name: type }).click();
  const [file] = await Promise.all([page.waitForEvent('download'), painter_button(page, 'Download Image').click()]);
  return { name: file.suggestedFilename(), bytes: await buffer(await file.createReadStream()) };
}

/** A PNG of a black ring on white. */
export async function ring_image(page: Page, side: number) {
  const url = await page.evaluate((size) => {
    const context = Object.assign(document.createElement('canvas'), { width: size, height: size }).getContext('2d');
    if (!context) return '';
    Object.assign(context, { fillStyle: 'white', lineWidth: size / 10 });
    context.fillRect(0, 0, size, size);
    context.arc(size / 2, size / 2, size / 3, 0, 7);
    context.stroke();
    return context.canvas.toDataURL();
  }, side);
  return Buffer.from(url.slice(url.indexOf(',') + 1), 'base64');
}

/** The size of an image, and its red, green, blue and alpha at some points; negative ones count from the far side. */
export const read_pixels = (page: Page, url: string, points: XY[]) =>
  page.evaluate(
    async ([source, places]) => {
      const image = Object.assign(new Image(), { src: source });
      await image.decode();
      const { width, height } = image;
      const context = new OffscreenCanvas(width, height).getContext('2d');
      context?.drawImage(image, 0, 0);
      const pixels = places.map(([x, y]) => [
        ...(context?.getImageData((x + width) % width, (y + height) % height, 1, 1).data ?? []),
      ]);
      return { width, height, pixels };
    },
    [url, points] as const,
  );
