import { buffer } from 'node:stream/consumers';
import UPNG from 'upng-js';
import { expect, test } from 'vitest';
import { button, open_editor } from '../../support/editor.ts';

test("a script's image is twice its size, transparent around it, and has its icon and words", async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const script = page.locator('.blocklySvg .blocklyBlockCanvas > .blocklyBlock');
  await script.click({ button: 'right', position: { x: 80, y: 20 } });
  await page.getByText('Script Picture').click();
  const begun = page.waitForEvent('download');
  await button(page, 'Download').click();
  const download = await begun;
  expect(download.suggestedFilename()).toBe('Blocks.png');

  const image = UPNG.decode(new Uint8Array(await buffer(await download.createReadStream())).buffer);
  const drawn = await script.evaluate((group: SVGGElement) => {
    const { width, height } = group.getBBox();
    return { width, height };
  });
  expect(image.width / drawn.width).toBeCloseTo(2, 0.5);
  expect(image.height / drawn.height).toBeCloseTo(2, 0.5);
  const pixels = new Uint8Array(UPNG.toRGBA8(image)[0] as ArrayBuffer);
  const at = (x: number, y: number) => [...pixels.subarray(4 * (y * image.width + x)).slice(0, 4)];
  const is_white = (x: number, y: number) => at(x, y).every((channel) => channel > 240);
  expect(at(0, image.height - 1)[3]).toBe(0);
  // The start sign is cut out of the head's white disc.
  expect([is_white(16, 42), is_white(42, 42)]).toEqual([true, false]);
  expect(Array.from({ length: 200 }, (_, x) => is_white(110 + x, 46)).filter(Boolean).length).toBeGreaterThan(20);
  expect(problems).toEqual([]);
});
