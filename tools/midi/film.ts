/** Films a page frame by frame. Its audio clock stands still between frames, so a busy machine makes the same clip. */
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import type { CDPSession, Page } from 'playwright-core';
import type { Box, Point } from '#midi_painter/grid/rows.ts';

const FPS = 25;
const SAMPLE_RATE = 44100;

declare global {
  var studio: { advance(time: number): Promise<void>; finish(seconds: number): Promise<number[]> };
}

/** Runs in the page: puts an offline audio context in place of the real one, and draws the mouse pointer. */
function install_studio(sample_rate: number) {
  const context = new OfflineAudioContext(1, 60 * sample_rate, sample_rate);
  const resume = context.resume.bind(context);
  context.resume = async () => {};
  window.AudioContext = new Proxy(AudioContext, { construct: () => context });
  let rendering: Promise<AudioBuffer> | undefined;
  globalThis.studio = {
    async advance(time) {
      const reached = context.suspend(time);
      if (rendering) void resume();
      else rendering = context.startRendering();
      await reached;
      // The transport's timer must have its turn.
      await new Promise((resolve) => setTimeout(resolve, 12));
    },
    async finish(seconds) {
      void resume();
      return [...((await rendering)?.getChannelData(0).subarray(0, seconds * sample_rate) ?? [])];
    },
  };

  const pointer = document.createElement('div');
  pointer.innerHTML = `<svg width="22" height="26"><path d="M2 2v19l5-4 3 7 4-2-3-6h7z" fill="#222" stroke="#fff" stroke-width="1.5"/></svg>`;
  pointer.style.cssText = 'position:fixed;z-index:999999;pointer-events:none;transform-origin:0 0';
  function follow({ clientX, clientY, buttons }: PointerEvent) {
    document.body.append(pointer);
    Object.assign(pointer.style, { left: `${clientX}px`, top: `${clientY}px`, scale: buttons ? 0.8 : 1 });
  }
  for (const type of ['pointermove', 'pointerdown', 'pointerup'] as const) addEventListener(type, follow, true);
}

export const prepare_studio = (page: Page) => page.addInitScript(install_studio, SAMPLE_RATE);

export class Film {
  readonly page: Page;
  readonly #area: Box;
  readonly #frames: Buffer[] = [];
  readonly #session: Promise<CDPSession>;
  #pointer: Point;

  constructor(page: Page, area: Box) {
    this.page = page;
    this.#area = area;
    this.#session = page.context().newCDPSession(page);
    this.#pointer = { x: area.x + area.width * 0.7, y: area.y + area.height * 0.7 };
  }

  async wait(seconds: number) {
    for (let frame = 0; frame < seconds * FPS; frame++) {
      await this.page.evaluate((time) => studio.advance(time), (this.#frames.length + 1) / FPS);
      const clip = { ...this.#area, scale: 1 };
      const { data } = await (await this.#session).send('Page.captureScreenshot', {
        clip,
        format: 'jpeg',
        quality: 95,
      });
      this.#frames.push(Buffer.from(data, 'base64'));
    }
  }

  async glide(to: Point, frames = 12) {
    const from = this.#pointer;
    for (let frame = 1; frame <= frames; frame++) {
      const part = (1 - Math.cos((Math.PI * frame) / frames)) / 2;
      await this.page.mouse.move(from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part);
      await this.wait(1 / FPS);
    }
    this.#pointer = to;
  }

  async drag(from: Point, to?: Point, button: 'left' | 'right' = 'left') {
    await this.glide(from);
    await this.page.mouse.down({ button });
    await (to ? this.glide(to, 18) : this.wait(0.1));
    await this.page.mouse.up({ button });
    await this.wait(0.3);
  }

  async middle_of(selector: string) {
    const box = await this.page.locator(selector).boundingBox();
    if (!box) throw new Error(`${selector} is not shown.`);
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  }

  async press(selector: string) {
    await this.drag(await this.middle_of(selector));
  }

  async save(file: string, width: number, has_sound: boolean) {
    const folder = mkdtempSync(join(tmpdir(), 'clip-'));
    const sound = join(folder, 'sound');
    const samples = has_sound
      ? await this.page.evaluate((seconds) => studio.finish(seconds), this.#frames.length / FPS)
      : [];
    writeFileSync(sound, Float32Array.from(samples));
    const audio = has_sound ? [...`-f f32le -ar ${SAMPLE_RATE} -i`.split(' '), sound, '-b:a', '64k'] : [];
    const input = `-y -v error -f image2pipe -c:v mjpeg -framerate ${FPS} -i -`.split(' ');
    const video = `-vf scale=${width}:-2:out_range=tv,format=yuv420p -crf 27 -preset slow -movflags +faststart`.split(
      ' ',
    );
    mkdirSync(dirname(file), { recursive: true });
    execFileSync('ffmpeg', [...input, ...audio, ...video, file], { input: Buffer.concat(this.#frames) });
    rmSync(folder, { recursive: true });
  }
}
