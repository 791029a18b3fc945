/** Makes a sample's cover, preview and banner of images of its stage. */
import { readFileSync } from 'node:fs';
import gifenc from 'gifenc';
import type { Page } from 'playwright-core';
import UPNG from 'upng-js';
import type { ProjectDocument } from '#document/project_document.ts';
import { library_files } from '../builder/library.ts';
import type { Studio } from '../editor.ts';
import { Player, PREVIEW_FPS } from '../player.ts';
import type { Banner } from './sample.ts';

/**
 * `side` is in pixels, but `y` is a height on the stage, counted upwards from its middle.
 */
const COVER = { side: 360, y: 130 };
/** Seconds after which the title stands there whole. */
export const TITLE_TIME = 1.1;
const PREVIEW_SIDE = 200;
const BANNER = { width: 1080, height: 360 };
/** The last entry of a preview's palette. */
const UNCHANGED = 127;

/** The RGBA pixels of a square as wide as the upright stage, with its middle at the stage's `y`. */
async function square_of(page: Page, image: string, side: number, y: number) {
  // The function runs inside the browser page and cannot see variables from here, so everything it
  // needs is passed in the list below.
  const pixels = await page.evaluate(
    async ([url, size, middle]) => {
      const stage = Object.assign(new Image(), { src: url });
      // Until the image is decoded its width and height cannot be relied on, and the next steps
      // compute with them.
      await stage.decode();
      const context = new OffscreenCanvas(size, size).getContext('2d') as OffscreenCanvasRenderingContext2D;
      // The stage is 620 units wide and its y points up, while image rows count down, so `middle`
      // is scaled to pixels and subtracted. For an image of 620 by 1000 and a middle of 130, the
      // square starts at 190 - 130 = 60.
      const top = (stage.height - stage.width) / 2 - (middle * stage.width) / 620;
      context.imageSmoothingQuality = 'high';
      context.drawImage(stage, 0, top, stage.width, stage.width, 0, 0, size, size);
      return new Uint8Array(context.getImageData(0, 0, size, size).data);
    },
    [image, side, y] as const,
  );
  // The copy has a buffer of its own with exactly these pixels, which matters because `cover_png`
  // hands on the bare `buffer`.
  return new Uint8Array(pixels);
}

/** The title of a work, without counters. */
export async function cover_png(studio: Studio, page: Page, project: ProjectDocument) {
  // Works on copies, so the caller's project keeps its visible counters.
  const variables = Object.entries(project.variables).map(([id, variable]) => [id, { ...variable, visible: false }]);
  // `await using` closes the player when the function ends, also when a later step throws.
  await using player = await Player.start(studio, { ...project, variables: Object.fromEntries(variables) });
  await player.wait(TITLE_TIME);
  const { buffer } = await square_of(page, await player.image(), COVER.side, COVER.y);
  return new Uint8Array(UPNG.encode([buffer], COVER.side, COVER.side, 200));
}

/** All frames share one palette, and each holds only what has changed. */
export async function preview_gif(page: Page, images: string[], y: number): Promise<Uint8Array> {
  const frames: Uint8Array[] = [];
  for (const image of images) frames.push(await square_of(page, image, PREVIEW_SIDE, y));
  // All frames are quantized together to at most 127 colours, numbers 0 to 126. That leaves 127
  // free to mean "unchanged".
  const colors: number[][] = gifenc.quantize(new Uint8Array(Buffer.concat(frames)), UNCHANGED);
  // Filled up with black to 128 entries, so that number 127 exists even when the images have few
  // colours.
  const palette = Array.from({ length: UNCHANGED + 1 }, (_, index) => colors[index] ?? [0, 0, 0]);
  const indexed: Uint8Array[] = frames.map((frame) => gifenc.applyPalette(frame, colors));
  const gif = gifenc.GIFEncoder();
  for (const [number, frame] of indexed.entries()) {
    // Compares with the whole previous frame, not with its changes. The first frame has no
    // predecessor, so nothing matches and it is written in full.
    const changes = frame.map((color, at) => (color === indexed[number - 1]?.[at] ? UNCHANGED : color));
    // The palette goes with the first frame and serves the later ones. `dispose: 1` leaves each
    // frame standing, which the transparent pixels of the next one need to show through to.
    gif.writeFrame(changes, PREVIEW_SIDE, PREVIEW_SIDE, {
      ...(number === 0 ? { palette } : { transparent: true, transparentIndex: UNCHANGED }),
      delay: 1000 / PREVIEW_FPS,
      dispose: 1,
    });
  }
  gif.finish();
  return gif.bytes();
}

/**
 * The picture is put into the URL itself, so the banner's page loads no files. If the library
 * yields no file for the name, reading fails.
 */
function library_image(name: string) {
  const [file] = library_files(name, 'svg');
  return `data:image/svg+xml;base64,${readFileSync(`resources/${file?.url}`, 'base64')}`;
}

/** It has no words, so that it serves every language. */
export async function banner_jpeg(page: Page, { background, hero, thing }: Banner, stills: string[]) {
  // x and y give the middle of the picture, because it is shifted back by half its own size. The
  // width follows from the height.
  const at = (url: string, x: number, y: number, height: number, turn: number, more = '') =>
    `<img src="${url}" style="position:absolute;left:${x}px;top:${y}px;height:${height}px;
      transform:translate(-50%,-50%) rotate(${turn}deg);filter:drop-shadow(0 6px 8px #0005);${more}">`;
  const framed = 'border:6px solid #fff;border-radius:20px';
  await page.setViewportSize(BANNER);
  // Later pictures lie on top of earlier ones, so the play button comes last. Stills stand 205
  // apart, at 640 and 845 for the first two, and the button at 742 sits between them. A third
  // would be centred at 1050 and run over the right edge at 1080.
  await page.setContent(`<body style="margin:0;height:100vh;background:url(${library_image(background)}) center 35%/cover">
    ${at(library_image(thing), 105, 120, 85, -18)}${at(library_image(thing), 430, 255, 65, 15)}
    ${at(library_image(hero), 265, 185, 240, -4)}
    ${stills.map((still, index) => at(still, 640 + index * 205, 180, 280, index * 12 - 6, framed)).join('')}
    ${at(library_image('play_button_1'), 742, 255, 100, 0)}`);
  return page.screenshot({ type: 'jpeg', quality: 82 });
}
