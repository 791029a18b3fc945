// A renderer draws only the kinds of object that were known when it was made; features bring meshes later.
import 'pixi.js/mesh';
import {
  autoDetectRenderer,
  CLEAR,
  type ColorSource,
  Container,
  EventsTicker,
  type FederatedPointerEvent,
  Filter,
  Matrix,
  Rectangle,
  type Renderer,
  RendererType,
  RenderTexture,
  type Texture,
  Ticker,
  UPDATE_PRIORITY,
} from 'pixi.js';
import { create_pause } from '#app/utils/create_pause.ts';
import { clamp } from '#app/utils/numbers.ts';
import { sleep } from '#app/utils/sleep.ts';
import type { Point, Size } from '#document/project_document.ts';
import { stage_size } from '#document/stage_size.ts';
import { ClickTimer, time_of } from './click_timer.ts';
import { drawn_density, follow_display, has_gpu } from './display_density.ts';
import { without_editing_marks } from './editing_marks.ts';
import { ErrorMsg } from './result.ts';
import type { StageEventBus } from './stage_event_bus.ts';
import { swipe_direction } from './swipe.ts';

export type StageInitOptions = {
  renderer: Size & { background_color: number };
  /** The name under which the stage's own events come. */
  id?: string;
  /** A second finger on the stage ends every drag. */
  cancel_multi_touch?: boolean;
  /** Writes the errors that stage operations return to the console. */
  development?: boolean;
};

export type ScreenshotOptions = { scale?: number; type?: string; quality?: number };

const POINTER_EVENTS = [
  'mousedown',
  'mousemove',
  'mouseup',
  'mouseupoutside',
  'touchstart',
  'touchmove',
  'touchend',
  'touchendoutside',
  'rightclick',
] as const;

const MAX_BATCH_TEXTURES = 8;
/** In place of the number of a frame that was asked for. */
const NO_FRAME = 0;
/** Milliseconds. */
const HOUSEKEEPING_AFTER = 1000;

// An effect is as sharp as what it changes.
Filter.defaultOptions.resolution = 'inherit';

/** Without a GPU each pixel pays for every texture that a batch could hold. A restored context resets the limit. */
function limit_batches({ limits, runners }: Renderer) {
  const contextChange = () => {
    limits.maxBatchableTextures = Math.min(limits.maxBatchableTextures, MAX_BATCH_TEXTURES);
  };
  contextChange();
  runners.contextChange.add({ contextChange });
}

/** Whoever reads an image before would stall the page, and software takes its time. Nobody minds where the page is hidden. */
async function all_is_drawn(renderer: Renderer) {
  if (!('gl' in renderer)) return;
  const gl = renderer.gl as WebGL2RenderingContext;
  const drawn = gl.fenceSync?.(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
  if (!drawn) return;
  gl.flush();
  while (!document.hidden && gl.clientWaitSync(drawn, 0, 0) === gl.TIMEOUT_EXPIRED) await sleep();
  gl.deleteSync(drawn);
}

/**
 * The view and what is drawn in it. The origin of everything drawn is the centre of the view; the renderer's y grows
 * downwards. Objects can be put on the stage before the renderer is ready: the first frame shows them.
 */
export class StageApp {
  readonly events: StageEventBus;
  readonly root = new Container({ label: 'stage', eventMode: 'static' });
  readonly scene_container = new Container({ label: 'scenes', eventMode: 'passive' });
  /** Monitors and the timer lie over the actors, which do not feel them. */
  readonly monitor_container = new Container({ label: 'data_widgets', eventMode: 'passive' });
  /** What has no colours for a program: words, monitors and the grid. */
  readonly unfelt = new Set<Container>([this.monitor_container]);
  readonly ticker = new Ticker();
  width: number = stage_size.portrait.width;
  height: number = stage_size.portrait.height;
  /** How many pixels the view has for each stage unit. Only what is seen depends on it, nothing that a program can tell. */
  density = 1;
  /** Gives the density that suits the view. */
  private find_density = () => this.density;

  /** What the choices of a question cover of the view, from its lower edge. */
  choices_height = 0;

  /** Grows with every picture, and when a pen or an effect changes the next one: the renderer does not hear of these. */
  repaints = 0;

  /** Whether the renderer is still to come. */
  is_starting = false;

  private view?: HTMLCanvasElement;
  private renderer?: Renderer;
  private ready?: Promise<void>;
  private next_frame?: number;
  /** Lets the renderer free what is no longer used, as long as frames follow one another. */
  private housekeeping?: number;
  private press?: Point & { time: number };
  private readonly click_timer = new ClickTimer();
  private cancel_multi_touch = false;
  private readonly touches = new Set<number>();
  /** Ends what the renderer's view hears of the page. */
  private listening = new AbortController();

  constructor(events: StageEventBus) {
    this.events = events;
    this.root.addChild(this.scene_container);
    this.ticker.add(this.draw, this, UPDATE_PRIORITY.LOW);
    for (const name of POINTER_EVENTS) this.root.on(name, (event) => this.on_pointer(name, event));
  }

  /** Makes the view at once; resolves when the renderer can draw into it. */
  init(options: StageInitOptions): Promise<void> {
    if (this.ready) {
      console.warn('Application cannot be reinitialized.');
      return this.ready;
    }
    const { width, height, background_color } = options.renderer;
    this.root.label = options.id ?? 'stage';
    this.cancel_multi_touch = options.cancel_multi_touch ?? false;
    if (options.development !== undefined) ErrorMsg.set_log_enabled(options.development);
    this.view = document.createElement('canvas');
    this.view.addEventListener('webglcontextrestored', () => this.render());
    // Otherwise the number of its pixels would decide how large it shows.
    Object.assign(this.view.style, { width: `${width}px`, height: `${height}px` });
    this.resize(width, height);
    this.is_starting = true;
    this.ready = this.start_renderer(this.view, background_color).finally(() => {
      this.is_starting = false;
    });
    return this.ready;
  }

  /** Resolves when there is a scene, and the page has had the time to show what has come with it. */
  private async has_content() {
    const { scene_container } = this;
    if (!scene_container.children.length) await new Promise((added) => scene_container.once('childAdded', added));
    // A hidden page draws no frame.
    await Promise.race([new Promise(requestAnimationFrame), sleep(100)]);
    await sleep();
  }

  private async start_renderer(canvas: HTMLCanvasElement, backgroundColor: number) {
    // Without a GPU it holds up the page: what else is opening comes first.
    await this.has_content();
    const renderer = await autoDetectRenderer({
      canvas,
      // Its real size depends on the GPU, and software takes long to change it.
      width: 1,
      height: 1,
      backgroundColor,
      antialias: true,
      preference: ['webgl', 'canvas'],
      eventFeatures: { globalMove: false, wheel: false },
    });
    limit_batches(renderer);
    renderer.runners.prerender.add({ prerender: () => this.repaints++ });
    this.ignore_covered_pointers(canvas, renderer);
    // It repeats pointer moves for objects that ask for it; the stage has none.
    EventsTicker.removeTickerListener();
    const gpu = has_gpu(renderer);
    follow_display(canvas, this.listening.signal, (shown_width) => {
      this.find_density = () => drawn_density(this, shown_width / this.width, gpu);
      this.set_density(this.find_density());
      this.events.fire('stage:shown_width', shown_width);
    });
    // The page's style sheets leave out what software would have to draw again for every frame.
    document.documentElement.toggleAttribute('data-no-gpu', !gpu);
    this.renderer = renderer;
    renderer.resize(this.width, this.height, this.density);
    await this.upload_images();
    // The renderer frees what is no longer used on a ticker of its own, which would keep an idle page awake.
    Ticker.system.autoStart = false;
    Ticker.system.stop();
    this.draw();
  }

  /** Gives the graphics card what the next frame shows, piece by piece: all of a large project would hold up the page. */
  upload_images() {
    return this.pause_view(async () => {
      const pause = create_pause();
      const shown: Container[] = [this.scene_container];
      for (const container of shown) {
        if (!container.visible) continue;
        shown.push(...container.children);
        const texture = 'texture' in container ? (container.texture as Texture) : undefined;
        if (texture?.source?.resource) this.renderer?.texture.initSource(texture.source);
        await pause();
      }
    });
  }

  set_density(density: number) {
    if (density === this.density) return;
    this.density = density;
    this.renderer?.resize(this.width, this.height, density);
    this.draw(); // a view of another size is empty
  }

  /**
   * For images that are made once and shown in the view: colours that a program finds in them must not depend on how
   * small it is.
   */
  get image_density() {
    return Math.max(this.density, 1);
  }

  /**
   * The renderer hears every move and release of the page, and reads whole images to find what lies there. What covers
   * the stage is not on it, unless a press began there.
   */
  private ignore_covered_pointers(canvas: HTMLCanvasElement, { events }: Renderer) {
    const pressed = new Set<number>();
    const press = ({ pointerId }: PointerEvent) => {
      pressed.add(pointerId);
      // The renderer looks for things where it has drawn them.
      if (this.next_frame !== undefined) this.draw();
    };
    canvas.addEventListener('pointerdown', press, { capture: true });
    const listen = (name: 'pointermove' | 'pointerup', react: (event: PointerEvent) => void) =>
      window.addEventListener(name, react, { capture: true, signal: this.listening.signal });
    const is_on_stage = ({ target, pointerId }: PointerEvent) => target === canvas || pressed.has(pointerId);
    listen('pointermove', (event) => {
      const { pointerId, pointerType, buttons } = event;
      if (!buttons) pressed.delete(pointerId);
      // The browser told the canvas when the pointer left it, which may have been during the press.
      if (events.features.move && !is_on_stage(event)) {
        canvas.dispatchEvent(new PointerEvent('pointerleave', { pointerId, pointerType }));
      }
      events.features.move = is_on_stage(event);
    });
    listen('pointerup', (event) => {
      events.features.click = is_on_stage(event);
      pressed.delete(event.pointerId);
    });
    // Adds the renderer's own listeners again: between these two.
    events.setTargetElement(canvas);
    listen('pointerup', () => {
      events.features.click = true;
    });
  }

  get_view(): HTMLCanvasElement {
    if (!this.view) throw new Error('Application needs init before using.');
    return this.view;
  }

  get_renderer(): Renderer {
    if (!this.renderer) throw new Error('Application needs init before using.');
    return this.renderer;
  }

  /** Filters need it. */
  is_webgl() {
    return this.renderer?.type === RendererType.WEBGL;
  }

  /** Draws what has changed in the next frame: one frame for all changes until then. */
  render() {
    if (this.ticker.started || this.next_frame !== undefined) return;
    this.next_frame = requestAnimationFrame(() => this.draw());
  }

  start_rendering() {
    this.ticker.start();
    clearInterval(this.housekeeping);
    this.housekeeping = window.setInterval(() => Ticker.system.update(), HOUSEKEEPING_AFTER);
  }

  stop_rendering() {
    this.ticker.stop();
    clearInterval(this.housekeeping);
    this.render();
  }

  /** Draws now. */
  draw() {
    if (this.next_frame !== undefined) cancelAnimationFrame(this.next_frame);
    this.next_frame = undefined;
    this.renderer?.render({ container: this.root, clear: CLEAR.COLOR | CLEAR.STENCIL });
  }

  /** A data URL of the stage as it stands now. */
  async get_screenshot({ scale = 0.5, type, quality = 1 }: ScreenshotOptions = {}) {
    // Otherwise it shows the stage of this moment, and the caller need not wait to change it.
    if (this.is_starting) await this.ready;
    const whole = { x: 0, y: 0, width: this.width, height: this.height };
    const image = without_editing_marks(() => this.draw_image(whole, scale));
    await this.pause_view(() => all_is_drawn(this.get_renderer()));
    const canvas = this.read_image(image);
    // Drawing and encoding together would stall the page. A hidden one may wait a minute for each timer.
    if (!document.hidden) await sleep();
    return canvas.toDataURL(type, quality);
  }

  /** To show a frame of the view, the page would wait for all that is being drawn: the next one comes afterwards. */
  private async pause_view(work: () => Promise<void>) {
    if (this.next_frame !== undefined) cancelAnimationFrame(this.next_frame);
    this.next_frame = NO_FRAME;
    try {
      await work();
    } finally {
      this.next_frame = undefined;
      this.render();
    }
  }

  /** A freshly drawn part of the stage, in stage units from its top left, with a pixel for each at any density. */
  extract_canvas(part: Point & Size) {
    return this.read_image(this.draw_image(part, 1));
  }

  /** Apart from the view, which has other pixels. */
  private draw_image(part: Point & Size, resolution: number) {
    const x = clamp(part.x, 0, this.width - 1);
    const y = clamp(part.y, 0, this.height - 1);
    const width = clamp(part.width, 1, this.width - x);
    const height = clamp(part.height, 1, this.height - y);
    const image = RenderTexture.create({ width, height, resolution, antialias: true });
    const corner = { x: x - this.width / 2, y: y - this.height / 2 };
    this.draw_into(image, corner, this.get_renderer().background.color);
    return image;
  }

  /** Fills an image with the part of the stage whose top left corner is here, from the view's centre. */
  draw_into(target: RenderTexture, { x, y }: Point, clearColor: ColorSource = [0, 0, 0, 0]) {
    const { root } = this;
    this.get_renderer().render({ container: root, target, clearColor, transform: new Matrix(1, 0, 0, 1, -x, -y) });
    // Until the next frame, pointer events would look for everything where this image has it.
    root.renderGroup.worldTransform.copyFrom(root.localTransform);
  }

  private read_image(image: RenderTexture) {
    const canvas = this.get_renderer().extract.canvas(image) as HTMLCanvasElement;
    image.destroy(true);
    return canvas;
  }

  resize(width: number, height: number) {
    this.width = width;
    this.height = height;
    this.root.position.set(width / 2, height / 2);
    this.root.hitArea = new Rectangle(-width / 2, -height / 2, width, height);
    this.density = this.find_density();
    this.renderer?.resize(width, height, this.density);
    this.events.fire('stage:resize', { target_id: this.root.label, data: { width, height } });
    this.render();
  }

  /** How much larger letters stand on a wide stage, which is shown smaller than the upright one. */
  get letter_scale() {
    return this.width / stage_size.portrait.width;
  }

  /** How many stage units one pixel of the page covers. */
  get_theatre_panel_scale() {
    return this.width / (this.view?.clientWidth || this.width);
  }

  /** Where a place in the page lies on the stage, from the view's centre, with y down. */
  point_at(client_x: number, client_y: number): Point {
    const { left, top, width, height } = this.get_view().getBoundingClientRect();
    return {
      x: ((client_x - left) * this.width) / (width || 1) - this.width / 2,
      y: ((client_y - top) * this.height) / (height || 1) - this.height / 2,
    };
  }

  /** The other way round: where a place on the stage lies in the page. */
  stage_to_page_point({ x, y }: Point): Point {
    const { left, top, width, height } = this.get_view().getBoundingClientRect();
    return {
      x: left + ((x + this.width / 2) * width) / this.width,
      y: top + ((y + this.height / 2) * height) / this.height,
    };
  }

  /** The label of what a press there hits. */
  label_at({ clientX, clientY }: PointerEvent) {
    const { rootBoundary } = this.get_renderer().events;
    const { x, y } = this.point_at(clientX, clientY);
    rootBoundary.rootTarget = this.root;
    return rootBoundary.hitTest(x + this.width / 2, y + this.height / 2)?.label;
  }

  /** Where a pointer is on the stage, from the view's centre, with y down. */
  position_of({ client }: FederatedPointerEvent): Point {
    return this.point_at(client.x, client.y);
  }

  /**
   * Follows the pointer of a press wherever it goes, also outside the view, until it is released or the returned function
   * is called. A press that the system has broken off, or whose end nobody saw, has no event of its release.
   */
  follow_pointer(
    { pointerId }: FederatedPointerEvent,
    on_move: (point: Point) => void = () => {},
    on_release: (release?: PointerEvent) => void = () => {},
  ): () => void {
    const following = new AbortController();
    const listen = (name: 'pointermove' | 'pointerup' | 'pointercancel', react: (event: PointerEvent) => void) =>
      window.addEventListener(name, (event) => event.pointerId === pointerId && react(event), {
        signal: following.signal,
      });
    const end = (release?: PointerEvent) => {
      following.abort();
      on_release(release);
    };
    listen('pointermove', ({ clientX, clientY, pointerType, buttons }) => {
      // The button may have been let go in another window.
      if (pointerType === 'mouse' && !buttons) end();
      else on_move(this.point_at(clientX, clientY));
    });
    listen('pointerup', end);
    listen('pointercancel', () => end());
    return () => following.abort();
  }

  private on_pointer(name: (typeof POINTER_EVENTS)[number], event: FederatedPointerEvent) {
    const target_id = this.root.label;
    const { x, y } = this.position_of(event);
    const payload = { target_id, data: { position: { x, y: 0 - y } } };
    if (name === 'mousedown' || name === 'touchstart') {
      this.click_timer.press(event);
      this.press = { time: time_of(event), x: event.client.x, y: event.client.y };
    } else if (/up|end/.test(name)) {
      if (this.click_timer.release(event) && !name.endsWith('outside')) this.events.fire('stage:click', payload);
      const direction = this.press && swipe_direction(this.press, event.client, time_of(event) - this.press.time);
      if (direction) this.events.fire('stage:swipe', { target_id, data: { direction } });
      this.press = undefined;
    }
    this.events.fire(`stage:${name}`, payload);
    this.count_touches(name, event.pointerId);
  }

  private count_touches(name: (typeof POINTER_EVENTS)[number], pointer_id: number) {
    if (name === 'touchstart') this.touches.add(pointer_id);
    else if (name.startsWith('touchend')) this.touches.delete(pointer_id);
    if (this.cancel_multi_touch && this.touches.size > 1) this.events.emit_break_event();
  }

  /** Takes everything off the stage and gives the view back; `init` may follow. */
  destroy() {
    this.stop_rendering();
    this.listening.abort();
    this.listening = new AbortController();
    this.renderer?.destroy({ removeView: true });
    this.renderer = undefined;
    this.view = undefined;
    this.ready = undefined;
  }
}
