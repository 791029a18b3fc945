import type { Renderer } from 'pixi.js';
import type { Size } from '#document/project_document.ts';

/** More pixels would cost frames, and hardly be seen. */
const MAX_PIXELS = 4_000_000;
/** A view that has kept its size so long (ms) gets an image of its density; until then it shows the one that it has. */
const SETTLED_AFTER = 100;
const SOFTWARE = /swiftshader|llvmpipe|softpipe|software|basic render/i;

/** Where software draws, every pixel takes time from the program. */
export function has_gpu(renderer: Renderer): boolean {
  if (!('gl' in renderer)) return false;
  const { gl } = renderer;
  const names = gl.getExtension('WEBGL_debug_renderer_info');
  return !SOFTWARE.test(gl.getParameter(names?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER));
}

/** With how many pixels for each unit a stage is drawn that has this many on the display. */
export function drawn_density({ width, height }: Size, display_density: number, has_gpu: boolean) {
  if (!has_gpu) return Math.min(display_density, 1);
  return Math.max(Math.min(display_density, Math.sqrt(MAX_PIXELS / (width * height))), 1);
}

/** Tells how many pixels of the display a view is wide, now and whenever that has changed. A hidden view keeps its own. */
export function follow_display(view: HTMLCanvasElement, signal: AbortSignal, on_width: (pixels: number) => void) {
  let settled = 0;
  const tell = () => {
    const { width } = view.getBoundingClientRect();
    if (width) on_width(width * devicePixelRatio);
  };
  const tell_soon = () => {
    clearTimeout(settled);
    settled = window.setTimeout(tell, SETTLED_AFTER);
  };
  tell();
  const observer = new ResizeObserver(tell_soon);
  observer.observe(view);
  /** The window may go to another display, or be zoomed. */
  const watch_display = () => {
    const same = matchMedia(`(resolution: ${devicePixelRatio}dppx)`);
    same.addEventListener('change', watch_display, { once: true, signal });
    tell_soon();
  };
  watch_display();
  signal.addEventListener('abort', () => {
    clearTimeout(settled);
    observer.disconnect();
  });
}
