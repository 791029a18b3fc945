/** Films a page frame by frame. Its clock stands still between frames, so a busy machine makes the same clip. */
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import type { Locator, Page } from 'playwright-core';
import { draw_caption, draw_pointer } from './in_page.ts';

export type Point = { x: number; y: number };
export type Box = Point & { width: number; height: number };
export type Clock = { fps: number; advance_to(seconds: number): Promise<unknown> };
export type Sound = { samples: number[]; rate: number };

export class Film {
  readonly page: Page;
  private area: Box;
  private readonly clock: Clock;
  private readonly frames: Buffer[] = [];
  private clock_frames = 0;
  private pointer: Point;

  constructor(page: Page, area: Box, clock: Clock) {
    this.page = page;
    this.area = area;
    this.clock = clock;
    this.pointer = { x: area.x + area.width * 0.7, y: area.y + area.height * 0.7 };
  }

  get seconds() {
    return this.frames.length / this.clock.fps;
  }

  /** Begins another clip, of another area. */
  cut_to(area: Box) {
    this.area = area;
    this.frames.length = 0;
  }

  private async shoot() {
    await this.clock.advance_to(++this.clock_frames / this.clock.fps);
    const frame = await this.page.screenshot({ clip: this.area, type: 'jpeg', quality: 95 });
    this.frames.push(frame);
    return frame;
  }

  /** Films while the page goes on. */
  async wait(seconds: number) {
    for (let frame = 0; frame < seconds * this.clock.fps; frame++) await this.shoot();
  }

  /** Holds one frame, which takes no time to film. */
  async hold(seconds: number) {
    const frame = await this.shoot();
    for (let count = 1; count < seconds * this.clock.fps; count++) this.frames.push(frame);
  }

  /** Stays at the top of the image until the next one; an empty text removes it. */
  caption(text: string) {
    return this.page.evaluate(draw_caption, { text, ...this.area });
  }

  async glide(to: Point, seconds = 0.48) {
    await this.page.evaluate(draw_pointer);
    const from = this.pointer;
    const frames = Math.ceil(seconds * this.clock.fps);
    for (let frame = 1; frame <= frames; frame++) {
      const part = (1 - Math.cos((Math.PI * frame) / frames)) / 2;
      await this.page.mouse.move(from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part);
      await this.shoot();
    }
    this.pointer = to;
  }

  /** Without `to` it is a click. */
  async drag(from: Point, to?: Point, button: 'left' | 'right' = 'left') {
    await this.glide(from);
    await this.page.mouse.down({ button });
    await (to ? this.glide(to, 0.72) : this.wait(0.1));
    await this.page.mouse.up({ button });
    await this.wait(0.3);
  }

  async middle_of(target: string | Locator) {
    const box = await (typeof target === 'string' ? this.page.locator(target) : target).boundingBox();
    if (!box) throw new Error(`${target} is not shown.`);
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  }

  async press(target: string | Locator) {
    await this.drag(await this.middle_of(target));
  }

  /** Writes an MP4 file, with ffmpeg. */
  save(file: string, width: number, sound?: Sound) {
    const folder = mkdtempSync(join(tmpdir(), 'clip-'));
    const sound_file = join(folder, 'sound');
    if (sound) writeFileSync(sound_file, Float32Array.from(sound.samples));
    const audio = sound ? [...`-f f32le -ar ${sound.rate} -i`.split(' '), sound_file, '-b:a', '64k'] : [];
    const input = `-y -v error -f image2pipe -c:v mjpeg -framerate ${this.clock.fps} -i -`.split(' ');
    const video = `-vf scale=${width}:-2:out_range=tv,format=yuv420p -crf 27 -preset slow -movflags +faststart`;
    mkdirSync(dirname(file), { recursive: true });
    execFileSync('ffmpeg', [...input, ...audio, ...video.split(' '), file], { input: Buffer.concat(this.frames) });
    rmSync(folder, { recursive: true });
  }
}
