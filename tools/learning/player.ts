/** Plays a work in the editor on a clock of its own, so that a busy machine sees the same run as a quiet one. */
import type { Page } from 'playwright-core';
import type { Point, ProjectDocument } from '#document/project_document.ts';
import type { Studio } from './editor.ts';

const FPS = 60;
export const PREVIEW_FPS = 10;
const RECORDED_EVERY = FPS / PREVIEW_FPS;

type Shown = { label: string; visible: boolean; placement?: Point; children: Shown[] };

declare global {
  var stage_clock: {
    take_over(): void;
    /** Only the last frame is drawn, and only if its image is wanted: a PNG data URL. */
    advance(frames: number, wants_image: boolean): Promise<string>;
    find(actor_id: string): Point[];
  };
}

/** Runs in the page before its scripts. */
function install_clock(fps: number) {
  let now: number | undefined;
  let waiting = new Map<number, FrameRequestCallback>();
  let last_id = 1e9;
  let is_drawing = true;
  let renderer: { canvas: HTMLCanvasElement; lastObjectRendered: Shown };
  Object.assign(globalThis, { __PIXI_RENDERER_INIT__: (made: typeof renderer) => (renderer ??= made) });

  const gl = WebGL2RenderingContext.prototype;
  const { drawElements, clear } = gl;
  // What is drawn into a texture may be shown later.
  const is_needed = (context: WebGL2RenderingContext) => is_drawing || context.getParameter(gl.FRAMEBUFFER_BINDING);
  gl.drawElements = function (...given) {
    if (is_needed(this)) drawElements.apply(this, given);
  };
  gl.clear = function (mask) {
    if (is_needed(this)) clear.call(this, mask);
  };

  const all_in = (node: Shown): Shown[] => (node.visible ? [node, ...node.children.flatMap(all_in)] : []);

  globalThis.stage_clock = {
    take_over() {
      const start = performance.now();
      now = start;
      const cancel = cancelAnimationFrame.bind(window);
      performance.now = () => now ?? start;
      Object.defineProperty(AudioContext.prototype, 'currentTime', { get: () => performance.now() / 1000 });
      window.requestAnimationFrame = (callback) => {
        waiting.set(++last_id, callback);
        return last_id;
      };
      window.cancelAnimationFrame = (id) => (waiting.delete(id) ? undefined : cancel(id));
      let seed = 7;
      Math.random = () => {
        seed = (seed * 16807) % 2147483647;
        return seed / 2147483647;
      };
    },
    async advance(frames, wants_image) {
      for (let frame = 1; frame <= frames; frame++) {
        // Timers and loading go on between frames.
        if (frame % 3 === 1) await new Promise((resolve) => setTimeout(resolve, 4));
        now = performance.now() + 1000 / fps + 0.001;
        is_drawing = wants_image && frame === frames;
        const due = waiting;
        waiting = new Map();
        for (const callback of due.values()) callback(now);
      }
      return wants_image ? renderer.canvas.toDataURL() : '';
    },
    find(actor_id) {
      // A clone's id holds that of its actor.
      return all_in(renderer.lastObjectRendered).flatMap(({ placement, label }) =>
        placement && label.includes(actor_id) ? { x: placement.x, y: -placement.y } : [],
      );
    },
  };
}

export class Player {
  readonly page: Page;
  private readonly project: ProjectDocument;
  /** Images of the stage since `record`, as data URLs. */
  readonly recorded: string[] = [];
  private pointer: Point = { x: 0, y: 0 };
  private frames = 0;
  private is_recording = false;

  private constructor(page: Page, project: ProjectDocument) {
    this.page = page;
    this.project = project;
  }

  /** Opens the project and starts it. */
  static async start(studio: Studio, project: ProjectDocument) {
    const page = await studio.open(project, 'en', (fresh) => fresh.addInitScript(install_clock, FPS));
    await page.waitForLoadState('networkidle');
    await page.evaluate(() => stage_clock.take_over());
    await page.getByRole('button', { name: 'Start', exact: true }).click();
    return new Player(page, project);
  }

  private advance(frames: number, wants_image: boolean) {
    this.frames += frames;
    return this.page.evaluate(([count, wanted]) => stage_clock.advance(count, wanted), [frames, wants_image] as const);
  }

  async wait(seconds: number) {
    const end = this.frames + Math.round(seconds * FPS);
    while (this.frames < end) {
      const to_next_image = this.is_recording ? RECORDED_EVERY - (this.frames % RECORDED_EVERY) : Infinity;
      const frames = Math.min(to_next_image, end - this.frames);
      const image = await this.advance(frames, frames === to_next_image);
      if (image) this.recorded.push(image);
    }
  }

  /** The stage in the next frame, as a data URL. */
  image = () => this.advance(1, true);

  record() {
    this.is_recording = true;
  }

  /** Where an actor and its clones show. */
  async find(actor: string): Promise<Point[]> {
    const ids = Object.values(this.project.theatre.actors).flatMap(({ id, name }) => (name === actor ? id : []));
    return this.page.evaluate((wanted) => wanted.flatMap(stage_clock.find), ids);
  }

  /** Moves the mouse towards a place of the stage, by `most` units at most. */
  async steer(to: Point, most = Infinity) {
    const step = (from: number, wanted: number) => from + Math.max(-most, Math.min(most, wanted - from));
    const { x, y } = { x: step(this.pointer.x, to.x), y: step(this.pointer.y, to.y) };
    this.pointer = { x, y };
    const view = await this.page.evaluate(() =>
      document.querySelector('#theater-panel canvas')?.getBoundingClientRect().toJSON(),
    );
    const factor = view.width / this.project.size.width;
    await this.page.mouse.move(view.x + view.width / 2 + x * factor, view.y + view.height / 2 - y * factor);
  }

  /** Takes a tenth of a second. */
  async click(place: Point) {
    await this.steer(place);
    await this.wait(2 / FPS);
    await this.page.mouse.down();
    await this.wait(2 / FPS);
    await this.page.mouse.up();
    await this.wait(2 / FPS);
  }

  [Symbol.asyncDispose] = () => this.page.close();
}
