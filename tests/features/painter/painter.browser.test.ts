import { decompressFrames, parseGIF } from 'gifuct-js';
import type { Page } from 'playwright-core';
import UPNG from 'upng-js';
import { expect, test } from 'vitest';
import { program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { double_click, notice } from '../../support/browser.ts';
import { can_leave, open_editor, save_to_local } from '../../support/editor.ts';
import { open_project, press_start } from '../../support/program.ts';
import { page_colour, stage_colour } from '../../support/stage_colour.ts';
import {
  confirm,
  confirm_changes,
  download,
  drag,
  import_file,
  on_canvas,
  paint_new_sprite,
  paint_style,
  painter_button,
  read_pixels,
  read_theatre,
  ring_image,
  show_styles,
  style_urls,
  svg_text,
  type XY,
} from './painter_page.ts';

const INK = [0x6c, 0x5c, 0xdb, 255];
/** A PNG of one pixel. */
const DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
const count = (svg: string, element: string) => svg.split(`<${element} `).length - 1;
const drawn_svg = async (page: Page) => String((await download(page, 'SVG')).bytes);

test('a new sprite stands where it was drawn, and its strokes and texts can be edited again', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page, problems } = opened;
  await paint_new_sprite(page);
  await painter_button(page, 'Pen').click();
  await page.touchscreen.tap(...(await on_canvas(page, [0, 0])));
  await drag(page, [-100, 50], [100, 90]);
  await drag(page, [-100, 150], [100, 190]);
  await page.keyboard.press('Control+z');
  await page.keyboard.press('Control+Shift+z');
  await page.keyboard.press('Control+z');
  await painter_button(page, 'Undo').click();
  await confirm(page);
  const actor = Object.values((await read_theatre(page)).actors).at(-1);
  expect([actor?.x, actor?.y]).toEqual([expect.closeTo(0, -0.5), expect.closeTo(0, -0.5)]);

  await show_styles(page, '.entity:has-text("New")');
  const dot = svg_text((await style_urls(page))[0]);
  expect(dot).toContain('isFromTavlonPainter="true"');
  expect(count(dot, 'path')).toBe(1);

  await paint_style(page);
  await drag(page, [0, 0], [-200, 0]);
  await painter_button(page, 'Text').click();
  await page.keyboard.insertText('你好');
  await confirm_changes(page, 0);
  expect((await read_pixels(page, (await style_urls(page))[0] ?? '', [[9, 32]])).pixels).toEqual([INK]);

  await paint_style(page);
  await page.mouse.dblclick(...(await on_canvas(page, [0, 0])));
  await page.keyboard.press('End');
  await page.keyboard.press('Backspace');
  await page.keyboard.insertText('们');
  await confirm_changes(page, 0);
  const written = svg_text((await style_urls(page))[0]);
  expect(written).toContain('>你们</text>');
  expect([count(written, 'text'), count(written, 'image'), written.includes('blob:')]).toEqual([1, 1, false]);
  expect(problems).toEqual([]);
});

test('a costume opens clear of the tools, and no hairline shows between its rows of squares', async () => {
  await using opened = await open_editor({ viewport: { width: 1172, height: 600 } });
  const { page, problems } = opened;
  await paint_new_sprite(page);
  await painter_button(page, 'Pen').click();
  await painter_button(page, 'Pen (square)').click();
  for (const y of [-40, -24, -8, 8, 24]) await drag(page, [-60, y], [60, y]);
  await confirm(page);
  await page.getByRole('textbox', { name: 'y', exact: true }).fill('-430.3');
  await page.keyboard.press('Enter');
  await show_styles(page, '.entity:has-text("New")');
  const before = await read_theatre(page);

  await paint_style(page);
  const read_canvas = () =>
    page.evaluate(() => {
      const canvas = document.querySelectorAll<HTMLCanvasElement>('#rootCanvas canvas')[1];
      const { data = [] } = canvas?.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height) ?? {};
      const inked = [...data.keys()].filter((at) => at % 4 === 3 && data[at]);
      return {
        bottom: Math.floor((inked.at(-1) ?? 0) / 4 / (canvas?.width ?? 1)),
        alphas: [...new Set(inked.map((at) => data[at]))],
      };
    });
  // The drawing comes a moment after the editor.
  await expect.poll(async () => (await read_canvas()).alphas).toEqual([255]);
  const { bottom } = await read_canvas();
  const [canvas, buttons] = [
    await page.locator('#rootCanvas').boundingBox(),
    await painter_button(page, 'Undo').boundingBox(),
  ];
  expect(bottom + (canvas?.y ?? 0)).toBeLessThan(buttons?.y ?? 0);
  await confirm(page);
  expect(await read_theatre(page)).toEqual(before);

  const [url = ''] = await style_urls(page);
  const small = await page.evaluate(async (src) => {
    const image = Object.assign(new Image(), { src });
    await image.decode();
    const context = new OffscreenCanvas(60, 37).getContext('2d');
    context?.drawImage(image, 0, 0, 60, 37);
    return [...(context?.getImageData(30, 1, 1, 34).data ?? [])].filter((_, at) => at % 4 === 3);
  }, url);
  expect(Math.min(...small)).toBeGreaterThan(250);
  expect(problems).toEqual([]);
});

test('only what was drawn on changes, and a dot on a background stays in its place', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await show_styles(page, '.entity');
  const [before, urls] = [await read_theatre(page), await style_urls(page)];
  await paint_style(page);
  await page.keyboard.press('Escape'); // lets go of what is selected, and closes nothing
  await confirm(page);
  const positions = ({ actors }: typeof before) => Object.values(actors).map(({ x, y }) => [x, y]);
  const after = await read_theatre(page);
  expect([after.styles, positions(after), await style_urls(page)]).toEqual([before.styles, positions(before), urls]);

  await paint_style(page);
  await painter_button(page, 'Pen').click();
  await drag(page, [0, 0]);
  await painter_button(page, 'Style Frame 2').click();
  await drag(page, [0, 0]);
  await confirm_changes(page, 0, 1);
  // The rest of the drawing is still made of shapes.
  expect(count(svg_text((await style_urls(page))[1]), 'image')).toBe(0);

  await page.locator('.entity.of-scene').click();
  await expect.poll(() => page.locator('.style-image').count()).toBe(1);
  for (const y of [-380, 380]) {
    await paint_style(page);
    await painter_button(page, 'Pen').click();
    await drag(page, [-250, y]);
    await confirm_changes(page, 0);
  }
  const url = (await style_urls(page))[0] ?? '';
  const { width, height } = await read_pixels(page, url, []);
  // The stage, 900 pixels high, is 798 on this canvas.
  const [x, y] = [width / 2 - (250 * 900) / 798, 450 - (380 * 900) / 798];
  expect([
    height,
    (
      await read_pixels(page, url, [
        [x, y],
        [x, -y],
      ])
    ).pixels,
  ]).toEqual([900, [INK, INK]]);

  await page.locator('.entity.of-scene').getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByRole('dialog', { name: 'Delete the background you painted?' }).waitFor();
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  expect((await style_urls(page))[0]).toBe(url);

  // The white of an empty background is no picture that a drag would take along.
  await page.locator('.entity.of-scene').getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click();
  await expect.poll(async () => (await style_urls(page))[0]).not.toBe(url);
  await paint_style(page);
  await drag(page, [0, 0], [100, 0]);
  expect(await painter_button(page, 'Undo').isDisabled()).toBe(true);

  // A click between two selected items means it, too.
  await painter_button(page, 'Figure').click();
  for (const x of [-200, 200]) {
    await painter_button(page, 'Figure 1').click();
    await drag(page, [0, 0], [x, 0]);
  }
  await page.keyboard.press('Control+a');
  await painter_button(page, 'Group').waitFor();
  await drag(page, [0, 0]);
  await painter_button(page, 'Group').waitFor({ state: 'detached' });
  expect(problems).toEqual([]);
});

test('the wand, the eraser and the cut take parts away, and one undo brings each back', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  await import_file(page, 'image/png', await ring_image(page, 301));
  await painter_button(page, 'Matting').click();
  await drag(page, [-120, -120]);
  const alphas = async () => {
    const url = `data:image/png;base64,${(await download(page, 'PNG')).bytes.toString('base64')}`;
    return (
      await read_pixels(page, url, [
        [3, 3],
        [133, 133],
      ])
    ).pixels.map((pixel) => pixel[3]);
  };
  expect(await alphas()).toEqual([0, 255]);
  await painter_button(page, 'Undo').click();
  expect(await alphas()).toEqual([255, 255]);
  await painter_button(page, 'Eraser').click();
  await drag(page, [0, 0], [10, 0]);
  // All around the hole, the pixels stay as they were.
  const written = `data:image/svg+xml;base64,${btoa(await drawn_svg(page))}`;
  expect((await read_pixels(page, written, [[0, 0]])).pixels).toEqual([[255, 255, 255, 255]]);
  for (const _ of ['hole', 'image']) await painter_button(page, 'Undo').click();

  const parts = async () => drawn_svg(page).then((svg) => ({ paths: count(svg, 'path'), squares: count(svg, 'rect') }));
  await painter_button(page, 'Figure').click();
  await painter_button(page, 'Figure 3').click();
  await painter_button(page, 'Eraser').click();
  await drag(page, [0, -100], [0, 100]);
  expect(await parts()).toEqual({ paths: 2, squares: 0 });
  await painter_button(page, 'Undo').click();

  await painter_button(page, 'Select').click();
  for (const key of ['a', 'c', 'v', 'a']) await page.keyboard.press(`Control+${key}`);
  await painter_button(page, 'Cut').click();
  await drag(page, [0, 0]);
  expect(await parts()).toEqual({ paths: 2, squares: 0 });
  await painter_button(page, 'Undo').click();
  expect(await parts()).toEqual({ paths: 0, squares: 2 });

  await painter_button(page, 'Style Frame').click();
  for (const _ of [2, 3]) await painter_button(page, 'Add a frame').click();
  await double_click(painter_button(page, 'Play'));
  for (const _ of [2, 3, 4]) await painter_button(page, 'Faster').click();
  await painter_button(page, 'Pause').click();
  const gif = await download(page, 'GIF');
  const frames = decompressFrames(parseGIF(new Uint8Array(gif.bytes).buffer), false);
  expect([gif.name, ...frames.map(({ delay }) => delay)]).toEqual(['New Sprite.gif', 100, 100, 100]);
  expect(problems).toEqual([]);
});

test('erasing is undone and done again also before it has finished', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  await painter_button(page, 'Figure').click();
  for (let square = 0; square < 8; square++) await painter_button(page, 'Figure 3').click();
  await painter_button(page, 'Eraser').click();
  const center = await on_canvas(page, [0, 0]);
  /** On a computer so slow that each of these comes after the first step of the work before it. */
  const do_at_once = (...actions: string[]) =>
    page.evaluate(
      ([names, [x, y]]) => {
        let now = performance.now();
        performance.now = () => (now += 1000);
        const canvas = document.getElementById('rootCanvas');
        for (const name of names) {
          if (name !== 'erase') document.querySelector<HTMLElement>(`.painter-corner [aria-label=${name}]`)?.click();
          else
            for (const [type, clientY] of Object.entries({
              pointerdown: y - 150,
              pointermove: y + 150,
              pointerup: y + 150,
            }))
              canvas?.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX: x, clientY }));
        }
        Reflect.deleteProperty(performance, 'now');
      },
      [actions, center] as const,
    );
  const parts = async () => drawn_svg(page).then((svg) => [count(svg, 'path'), count(svg, 'rect')]);

  await do_at_once('erase', 'Undo');
  expect(await parts()).toEqual([0, 8]);
  await do_at_once('Redo');
  await painter_button(page, 'Undo').click();
  expect(await parts()).toEqual([0, 8]);
  await painter_button(page, 'Redo').click();
  expect(await parts()).toEqual([16, 0]);
  await painter_button(page, 'Undo').click();
  await do_at_once('Redo');
  await confirm(page);
  await show_styles(page, '.entity:has-text("New")');
  expect(count(svg_text((await style_urls(page))[0]), 'path')).toBe(16);
  expect(problems).toEqual([]);
});

test('a large photo comes in as large as it can be seen, and stays small when a part of it is erased', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  const [photo = '', webp = ''] = await page.evaluate(() => {
    const context = Object.assign(document.createElement('canvas'), { width: 2500, height: 500 }).getContext('2d');
    const pixels = new ImageData(2500, 500);
    for (let at = 0; at < pixels.data.length; at++) pixels.data[at] = at % 4 === 3 ? 255 : (at * at) % 251;
    context?.putImageData(pixels, 0, 0);
    return ['image/jpeg', 'image/webp'].map((type) => context?.canvas.toDataURL(type).split(',')[1]);
  });
  await import_file(page, 'image/jpeg', Buffer.from(photo, 'base64'));
  await painter_button(page, 'Eraser').click();
  await drag(page, [-100, 0], [100, 0]);
  const written = await drawn_svg(page);
  expect(written).toMatch(/<image [^>]*width="2048"/);
  // All its colours, without loss, would take three bytes a pixel.
  expect(written.length).toBeLessThan(2048 * 410 * 2);
  await import_file(page, 'image/webp', Buffer.from(webp, 'base64'));
  expect(count(await drawn_svg(page), 'use')).toBe(2);
  expect(problems).toEqual([]);
});

test('an imported drawing keeps its size on any page, and a photo, but no strip, covers the background that it is put on', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  const pages: [size: string, middle: number, radius: number][] = [
    ['width="300" height="300"', 150, 50],
    ['width="3000" height="3000"', 1500, 50],
    // On the stage it is 150 wide, and stretched to 300.
    ['viewBox="0 0 60 60"', 30, 20],
    ['viewBox="0 0 60 60" preserveAspectRatio="none"', 30, 10],
  ];
  for (const [size, middle, radius] of pages) {
    const circle = `<circle cx="${middle}" cy="${middle}" r="${radius}"/>`;
    await import_file(page, 'image/svg+xml', `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${circle}</svg>`);
    const written = `data:image/svg+xml;base64,${btoa(await drawn_svg(page))}`;
    expect((await read_pixels(page, written, [])).width).toBe(100);
    await page.keyboard.press('Delete');
  }
  await painter_button(page, 'Close').click();
  await page.getByRole('button', { name: 'Discard' }).click();

  await show_styles(page, '.entity.of-scene');
  await paint_style(page);
  await import_file(page, 'image/png', await ring_image(page, 1000));
  for (const [width, height] of [
    [700, 120],
    [400, 500],
  ]) {
    const area = `<path fill="red" d="M0 0h${width}v${height}H0"/>`;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${area}</svg>`;
    await import_file(page, 'image/svg+xml', svg);
  }
  await confirm_changes(page, 0);
  // The ring, a third of the photo in radius, is as high up as in a photo of the background's height.
  const [url = ''] = await style_urls(page);
  const { width } = await read_pixels(page, url, []);
  expect((await read_pixels(page, url, [[width / 2, 150]])).pixels).toEqual([[0, 0, 0, 255]]);
  expect(problems).toEqual([]);
});

test('a costume whose file names no size grows with its sprite, and stays in place when it is painted on', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Add sprites', exact: true }).click();
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  const svg = '<svg xmlns="http://www.w3.org/2000/svg"><circle cx="30" cy="20" r="6"/></svg>';
  await (await chooser).setFiles({ name: 'dot.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(svg) });
  const center = async () => {
    const { actors, styles } = await read_theatre(page);
    return styles[Object.values(actors).at(-1)?.current_style_id ?? '']?.rotate_center ?? { x: 0, y: 0 };
  };
  await show_styles(page, '.entity:has-text("dot")');
  const opacity = await page.evaluate(
    async (src) => {
      const image = Object.assign(new Image(), { src });
      await image.decode();
      const context = new OffscreenCanvas(600, 300).getContext('2d');
      context?.drawImage(image, 0, 0, 600, 300);
      return context?.getImageData(60, 40, 1, 1).data[3];
    },
    (await style_urls(page))[0] ?? '',
  );
  expect(opacity).toBe(255);
  const before = await center();
  await paint_style(page);
  await painter_button(page, 'Pen').click();
  await drag(page, [0, 0], [50, 50]);
  await confirm_changes(page, 0);
  const after = await center();
  const [url = ''] = await style_urls(page);
  const { width, height } = await read_pixels(page, url, []);
  // Browsers, and so the stage, show 300 by 150 pixels of it.
  const dot: XY = [width / 2 + after.x - before.x + 30 - 150, height / 2 + after.y - before.y + 20 - 75];
  expect((await read_pixels(page, url, [dot])).pixels).toEqual([[0, 0, 0, 255]]);
  expect(problems).toEqual([]);
});

/** From the middle of an image to that of all that is red in it. */
const red_place = (page: Page, url: string) =>
  page.evaluate(async (src) => {
    const image = Object.assign(new Image(), { src });
    await image.decode();
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext('2d');
    context?.drawImage(image, 0, 0);
    const { data = [] } = context?.getImageData(0, 0, width, height) ?? {};
    const reds = Array.from({ length: width * height }, (_, at) => at).filter((at) => data[4 * at] === 255);
    const middle = (values: number[]) => values.reduce((sum, value) => sum + value, 0.5 * reds.length) / reds.length;
    return {
      x: middle(reds.map((at) => at % width)) - width / 2,
      y: middle(reds.map((at) => Math.floor(at / width))) - height / 2,
    };
  }, url);

test('the steps of a movement that are drawn on equal pages lie on each other, however they come in', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  /** The body stands still, and the arm goes up. */
  const step = (arm: number) => {
    const body = '<path fill="#f00" d="M100 700h80v80h-80"/>';
    return `<svg xmlns="http://www.w3.org/2000/svg" width="700" height="1000">${body}<path d="M180 ${arm}h300v20h-300"/></svg>`;
  };
  const upload = async (role: 'button' | 'menuitem', arm: number) => {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.getByRole(role, { name: 'Upload', exact: true }).click(),
    ]);
    await chooser.setFiles({ name: 'walk.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(step(arm)) });
  };
  await page.getByRole('button', { name: 'Add sprites', exact: true }).click();
  await upload('button', 700);
  await show_styles(page, '.entity:has-text("walk")');
  await page.locator('.add-style').click();
  await upload('menuitem', 400);
  await page.locator('.style-image').nth(1).waitFor();
  await paint_style(page, 1);
  for (const arm of [100, 20]) {
    await painter_button(page, 'Add a frame').click();
    await import_file(page, 'image/svg+xml', step(arm));
  }
  await confirm(page);
  await expect.poll(async () => (await style_urls(page)).length).toBe(4);

  const { actors, styles } = await read_theatre(page);
  const centers = Object.values(actors)
    .at(-1)
    ?.styles.map((id) => styles[id]?.rotate_center ?? { x: 0, y: 0 });
  for (const [index, url] of (await style_urls(page)).entries()) {
    const [{ x, y }, center] = [await red_place(page, url), centers?.[index] ?? { x: 0, y: 0 }];
    expect(Math.hypot(x - center.x + 210, y - center.y - 240), `step ${index + 1}`).toBeLessThan(1);
  }
  expect(problems).toEqual([]);
});

/** How much is drawn: on the canvas, or in an image that is shown in a part of its size. */
const ink = (page: Page, url = '', scale = 1) =>
  page.evaluate(
    async ([source, factor]) => {
      const image = Object.assign(new Image(), { src: source });
      if (source) await image.decode();
      const drawn = source ? image : document.querySelectorAll<HTMLCanvasElement>('#rootCanvas canvas')[1];
      if (!drawn) return 0;
      const context = new OffscreenCanvas(drawn.width, drawn.height).getContext('2d');
      context?.drawImage(drawn, 0, 0);
      const { data = [] } = context?.getImageData(0, 0, drawn.width, drawn.height) ?? {};
      let sum = 0;
      for (let at = 3; at < data.length; at += 4) sum += data[at] ?? 0;
      return sum * factor * factor;
    },
    [url, scale] as const,
  );

test('every image of a drawing has the tails of its letters and the whole width of its strokes', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  const expect_whole_images = async () => {
    await drag(page, [0, 300]); // selects nothing, so that only the drawing is seen
    const seen = await ink(page);
    for (const [type, mime] of [
      ['PNG', 'png'],
      ['GIF', 'gif'],
      ['SVG', 'svg+xml'],
    ] as const) {
      const { bytes } = await download(page, type);
      const url = `data:image/${mime};base64,${bytes.toString('base64')}`;
      // The stage, 900 pixels high, is 798 on this canvas.
      const share = (await ink(page, url, 798 / 900)) / seen;
      expect(Math.abs(share - 1), `${type} has ${share} of the ink`).toBeLessThan(0.05);
    }
  };
  await painter_button(page, 'Text').click();
  await page.keyboard.press('Control+a');
  await page.keyboard.insertText('gjpqyÅ');
  await page.keyboard.press('Escape');
  await painter_button(page, 'Select').click();
  await page.keyboard.press('Control+a');
  await page.locator('.painter-font').click();
  await page.getByRole('menuitemradio', { name: 'Liu Jian' }).click();
  await page.locator('.painter-font').getByRole('img', { name: 'Liu Jian' }).waitFor();
  await expect_whole_images();

  await page.keyboard.press('Control+a');
  await page.keyboard.press('Delete');
  await painter_button(page, 'Figure').click();
  await painter_button(page, 'Figure 12').click(); // a ring
  await page.keyboard.press('Escape');
  await page.keyboard.press('Control+a');
  await page.locator('.painter-field', { hasText: 'Stroke' }).getByRole('button').click();
  const stroke = page.locator('.painter-stroke');
  for (const _mixed of [false, true]) {
    await stroke.getByRole('button', { name: 'Mix a color' }).dblclick();
    await stroke.locator('.painter-hue').press('ArrowRight');
    await stroke.getByRole('button', { name: '#F97721' }).last().click();
  }
  await stroke.getByRole('slider').press('End');
  await expect_whole_images();
  expect(problems).toEqual([]);
});

test('a bitmap keeps its pixels in a download, whatever is drawn beside it, and a smaller one its edges', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  const [black, white] = [0xff000000, 0xffffffff];
  const import_pixels = (pixels: Uint32Array, width: number) =>
    import_file(page, 'image/png', Buffer.from(UPNG.encode([pixels.buffer], width, pixels.length / width, 0)));
  const pixels_of = async (type: 'PNG' | 'GIF', points: [number, number][]) => {
    const url = `data:image/${type.toLowerCase()};base64,${(await download(page, type)).bytes.toString('base64')}`;
    return (await read_pixels(page, url, points)).pixels;
  };
  // It is made as wide as the stage, and would be 413.1 pixels high.
  await import_pixels(new Uint32Array(1001 * 667).fill(black), 1001);
  expect(await pixels_of('GIF', [[-1, -1]])).toEqual([[0, 0, 0, 255]]);
  await painter_button(page, 'Undo').click();

  const stripes = Uint32Array.from({ length: 60 * 60 }, (_, at) => (at % 2 ? white : black));
  await import_pixels(stripes, 60);
  await painter_button(page, 'Pen').click();
  await drag(page, [-90.5, -90.5]);
  for (const type of ['PNG', 'GIF'] as const) {
    const pixels = await pixels_of(type, [
      [-4, -9],
      [-3, -9],
    ]);
    expect(pixels).toEqual([
      [0, 0, 0, 255],
      [255, 255, 255, 255],
    ]);
  }
  expect(problems).toEqual([]);
});

test('the frames of an animation from the library keep their places against each other', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  await painter_button(page, 'Library').click();
  const library = page.locator('#material-dialog');
  await library.getByRole('button', { name: 'Velmora jumping', exact: true }).click();
  await page.getByText('Select All').click();
  await page.locator('.material-sub-dialog').getByRole('button', { name: 'Confirm' }).click();
  await library.getByText('Add to multi frame').click();
  await double_click(library.getByRole('button', { name: 'Confirm' }));
  await page.locator('.painter-frame').nth(4).waitFor();
  expect(await page.getByText('has not been loaded yet').count()).toBe(0);
  await confirm(page);
  const { actors, styles } = await read_theatre(page);
  const heights =
    Object.values(actors)
      .at(-1)
      ?.styles.map((id) => styles[id]?.rotate_center.y ?? 0) ?? [];
  // It crouches in the second frame, and is highest in the fourth.
  expect(heights.indexOf(Math.min(...heights))).toBe(1);
  expect(heights.indexOf(Math.max(...heights))).toBe(3);
  expect(Math.max(...heights) - Math.min(...heights)).toBeGreaterThan(40);
  expect(problems).toEqual([]);
});

test('a foreign SVG keeps its look, runs nothing and fetches nothing', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const requests: string[] = [];
  await page.route('https://a.example/**', (route) => void requests.push(route.request().url()));
  await paint_new_sprite(page);
  const svg = (content: string) =>
    `<svg xmlns="http://www.w3.org/2000/svg" onload="top.ran = true" width="100" height="100" viewBox="0 0 100 100">${content}</svg>`;
  await import_file(
    page,
    'image/svg+xml',
    svg(`<script>top.ran = true</script><image href="https://a.example/outside.png" width="9" height="9"/>
      <image href="data:;base64,${DOT}" width="9" height="9"/>
      <style>@import "https://a.example/outside.css"; @namespace svg url(http://www.w3.org/2000/svg);
        .red { fill: red; cursor: \\75rl(https://a.example/outside.cur), auto } svg|text { mask: url(#c) }</style>
      <defs><path id="half" d="M0 0h50v100H0z"/><linearGradient id="a"><stop stop-color="blue"/><stop offset="1" stop-color="blue"/></linearGradient><linearGradient id="b" href="#a"/></defs>
      <g fill="url(#b)"><use href="#half" x="50"/></g>
      <clipPath id="c"><use href="#half"/></clipPath><path d="M0 0h100v100H0z" class="red" clip-path="url(#c)"/>`),
  );
  const written = await drawn_svg(page);
  expect(count(written, 'image')).toBe(1);
  const { pixels } = await read_pixels(page, `data:image/svg+xml;base64,${btoa(written)}`, [
    [5, 5],
    [-5, -5],
  ]);
  expect(pixels).toEqual([
    [255, 0, 0, 255],
    [0, 0, 255, 255],
  ]);
  expect([count(written, 'path'), written.includes('outside'), requests, await page.evaluate('window.ran')]).toEqual([
    3,
    false,
    [],
    undefined,
  ]);

  // The older painter's marks: a stroke has its own width again, and a clipped group becomes a bitmap.
  await import_file(
    page,
    'image/svg+xml',
    svg(`<path d="M0 50h100" stroke="lime" stroke-width="1" data-paper-data='{"originStrokeWidth":20}'/>
      <g clip-path="url(#c)" data-paper-data='{"CLIP_GROUP":true}'>
        <clipPath id="c"><rect width="20" height="20"/></clipPath><rect width="100" height="100" fill="yellow"/>
      </g>`),
  );
  const converted = await drawn_svg(page);
  // What is drawn on the upper part of its page comes to the middle of the other drawing.
  const older = await read_pixels(page, `data:image/svg+xml;base64,${btoa(converted)}`, [
    [30, 70],
    [10, 30],
    [30, 10],
  ]);
  expect([count(converted, 'image'), ...older.pixels]).toEqual([
    2,
    [0, 255, 0, 255],
    [255, 255, 0, 255],
    [255, 0, 0, 255],
  ]);

  const bitmaps = {
    shadow:
      '<filter id="f"><feGaussianBlur stdDeviation="9"/></filter><circle cx="50" cy="50" r="30" filter="url(#f)"/>',
    arrowhead: `<marker id="m" refX="3" refY="3" markerWidth="6" markerHeight="6"><path d="M0 0L6 3L0 6z"/></marker>
      <path d="M9 50h70" stroke="black" marker-end="url(#m)"/>`,
    'too many lines': `<path id="l" d="M9 9${'h9h-9'.repeat(30_000)}h9v9z" fill="none" stroke="black" stroke-width=".1"/>
      ${'<use href="#l" y="9"/>'.repeat(7)}`,
  };
  for (const [at, [kind, content]] of Object.entries(bitmaps).entries()) {
    await import_file(page, 'image/svg+xml', svg(content));
    expect(count(await drawn_svg(page), 'image'), kind).toBe(3 + at);
  }
  await notice(page, 'it may display abnormally');
  await import_file(page, 'image/png', 'no image');
  await notice(page, 'Image upload failed');
});

test('the texts of an older drawing can be edited, each in its font', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  // What a drawing has stored, and the families in which its text is shown and stored again.
  const fonts = {
    yrdszt: 'yrdszt',
    myrbsx: 'myrbsx',
    btxb: 'btxb, MaokenAssortedSans',
    'mszks, sans-serif': 'yrdszt',
    'lct, sans-serif': 'myrbsx',
  };
  const image = `<image href="data:;base64,${DOT}" width="9" height="9" data-paper-data='{"IS_TEXT_RASTER":true}'/>`;
  const texts = Object.keys(fonts).map((font, line) => {
    return `${image}<text y="${20 * line}" font-family="${font}" visibility="hidden">旧</text>`;
  });
  await paint_new_sprite(page);
  await import_file(page, 'image/svg+xml', `<svg xmlns="http://www.w3.org/2000/svg">${texts}</svg>`);
  const written = await drawn_svg(page);
  const families = [...written.matchAll(/<text [^>]*font-family="(.*?), &quot;/g)].map(([, family]) => family);
  expect(families).toEqual(Object.values(fonts));
  // Equal images are written once: the three fonts look different.
  expect(count(written, 'image')).toBe(3);
  expect(problems).toEqual([]);
});

test('an upload that is given up leaves the select tool, and a font that cannot be had is named', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await page.route('**/zcool-kuaile*', (route) => route.abort());
  await paint_new_sprite(page);
  await painter_button(page, 'Eraser').click();
  const chooser = page.waitForEvent('filechooser');
  await painter_button(page, 'Upload').click();
  await (await chooser).setFiles([]);
  await page.locator('.painter-toolbar [aria-label="Select"][aria-pressed="true"]').waitFor();
  await painter_button(page, 'Text').click();
  await page.locator('.painter-font').click();
  await page.getByRole('menuitemradio', { name: 'KuaiLe' }).click();
  await notice(page, 'The font KuaiLe could not be downloaded');
});

test('a drawing is given up only when the child says so, and a group is still one when it is opened again', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  await painter_button(page, 'Pen').click();
  await drag(page, [0, 0]);
  await page.keyboard.press('Control+s');
  await notice(page, 'not in your project yet');
  await page.locator('.painter-close').click();
  await page.getByRole('button', { name: 'Discard' }).click();
  await page.locator('.painter').waitFor({ state: 'detached' });
  expect((await save_to_local(page)).painter.color).toEqual([]);

  await paint_new_sprite(page);
  await painter_button(page, 'Mix a color').click();
  await page.locator('.painter-recent button').waitFor(); // its colour is still at hand
  await painter_button(page, 'Figure').click();
  for (const name of ['Figure 1', 'Figure 3']) await painter_button(page, name).click();
  await page.keyboard.press('Control+a');
  await painter_button(page, 'Group').waitFor();
  await page.mouse.dblclick(...(await on_canvas(page, [0, 0]))); // picks one of the two
  await painter_button(page, 'Group').waitFor({ state: 'detached' });
  await page.keyboard.press('Control+a');
  await page.locator('#painter-export-img .painter-choice').click();
  await page.keyboard.press('Escape'); // closes the menu alone
  await page.getByRole('menuitemradio').first().waitFor({ state: 'detached' });
  await painter_button(page, 'Group').click();
  await painter_button(page, 'Style Frame').click();
  const frames = page.locator('.painter-frame');
  await frames.hover();
  await frames.getByRole('button', { name: 'Copy' }).click();
  await frames.nth(1).locator('img').waitFor();
  await frames.nth(1).hover();
  await frames.nth(1).getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog', { name: 'Delete “Style Frame 2”?' }).getByRole('button', { name: 'Delete' }).click();
  await frames.nth(1).waitFor({ state: 'detached' });
  await painter_button(page, 'Close').click();
  await page.getByRole('button', { name: 'Keep working' }).click();
  await confirm(page);

  await show_styles(page, '.entity:has-text("New")');
  await paint_style(page);
  await page.keyboard.press('Control+a');
  await expect.poll(() => painter_button(page, 'Ungroup').isEnabled()).toBe(true);
  await painter_button(page, 'Close').click();
  await page.locator('.painter').waitFor({ state: 'detached' });
  const card = page.locator('.entity:has-text("New")');
  await card.getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByRole('dialog', { name: /^Delete sprite/ }).waitFor();
  await page.keyboard.press('Enter');
  await card.waitFor({ state: 'detached' });
  expect(problems).toEqual([]);
});

test('what the eraser leaves of an outlined shape is coloured, dragged and deleted, and looks the same when it is opened again', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  const ellipse = '<ellipse cx="170" cy="120" rx="150" ry="100" fill="#ff0000" stroke="#0000ff" stroke-width="40"/>';
  const size = 'width="340" height="240"';
  await import_file(page, 'image/svg+xml', `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${ellipse}</svg>`);
  await painter_button(page, 'Eraser').click();
  await drag(page, [10, -200], [-20, 0], [30, 200]);
  await painter_button(page, 'Select').click();
  await drag(page, [-90, 0], [-190, 0]);
  await page.locator('.painter-swatch').first().click();
  const read_drawing = async () => {
    const svg = await drawn_svg(page);
    return { size: svg.match(/ width="\d+px" height="\d+px"/)?.[0], fills: svg.match(/ fill="#.*?"/g) };
  };
  const drawn = await read_drawing();
  expect(drawn.fills).toEqual([' fill="#ff0000"', expect.not.stringContaining('#ff0000')]);
  await confirm(page);

  await show_styles(page, '.entity:has-text("New")');
  await paint_style(page);
  expect(await read_drawing()).toEqual(drawn);
  await drag(page, [-130, 0], [-130, 40]);
  await page.keyboard.press('Delete');
  expect((await read_drawing()).fills).toHaveLength(1);
  expect(problems).toEqual([]);
});

test('a sprite that a program has hidden stays hidden when the stage is shown behind its costume', async () => {
  const run = (type: string, inputs = {}) => [
    block('start_on_click'),
    block(type, inputs),
    block('wait', { time: 1000 }),
  ];
  const actors = { Cat: [run('self_disappear')], Dog: [run('self_go_forward', { steps: 200 })] };
  await using opened = await open_project(program_project({ Scene: actors }));
  const { page } = opened;
  const centre = () => stage_colour(page, { x: 0, y: 0 });
  const blue = await centre();
  await press_start(page);
  await expect.poll(centre).not.toBe(blue);
  const hidden = await centre();
  await show_styles(page, '.entity:has-text("Cat")');
  await paint_style(page);
  await painter_button(page, 'Background').click();
  const [x, y] = await on_canvas(page, [180, 0]);
  await expect.poll(() => page_colour(page, { x, y })).toBe(blue);
  await painter_button(page, 'Close').click();
  await page.locator('.painter').waitFor({ state: 'detached' });
  expect(await centre()).toBe(hidden);
});

test('what a tool has done counts as work before it is in the drawing, until it is undone', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await paint_new_sprite(page);
  await import_file(page, 'image/png', await ring_image(page, 300));
  await painter_button(page, 'Style Frame').click();
  await painter_button(page, 'Add a frame').click();
  await painter_button(page, 'Figure').click();
  for (const name of ['Figure 1', 'Figure 3']) await painter_button(page, name).click();
  await confirm(page);
  await save_to_local(page);
  await show_styles(page, '.entity:has-text("New")');
  await paint_style(page);

  const expect_work = async (undo: () => Promise<unknown>) => {
    expect(await can_leave(page)).toBe(false);
    await undo();
    await expect.poll(() => can_leave(page)).toBe(true);
  };
  const press_undo = () => painter_button(page, 'Undo').click();
  await painter_button(page, 'Pen').click();
  await page.mouse.move(...(await on_canvas(page, [0, 0])));
  expect(await can_leave(page)).toBe(true);
  await page.mouse.down();
  await expect_work(async () => {
    await page.mouse.up();
    await press_undo();
  });
  for (const [tool, frame, ...way] of [
    ['Matting', 1, [-120, -120]],
    ['Clip', 1, [-133, 0], [-60, 0]],
    ['Cut', 2, [0, 0]],
  ] as [string, number, XY, ...XY[]][]) {
    await painter_button(page, `Style Frame ${frame}`).click();
    await painter_button(page, 'Select').click();
    // A frame that is shown for the first time has its image a moment later.
    const select_all = async () => {
      await page.keyboard.press('Control+a');
      return painter_button(page, tool).isVisible();
    };
    await expect.poll(select_all).toBe(true);
    await painter_button(page, tool).click();
    expect(await can_leave(page), tool).toBe(true);
    await drag(page, ...way);
    await expect_work(press_undo);
  }
  expect(problems).toEqual([]);
});
