import type { Renderer } from 'pixi.js';
import type { Size } from '#document/project_document.ts';

/** More pixels would cost frames, and hardly be seen. */
const MAX_PIXELS = 4_000_000;
const SOFTWARE = /swiftshader|llvmpipe|softpipe|software|basic render/i;

/** Where software draws, every pixel takes time from the program. */
export function has_gpu(renderer: Renderer): boolean {
  if (!('gl' in renderer)) return false;
  const { gl } = renderer;
  const names = gl.getExtension('WEBGL_debug_renderer_info');
  return !SOFTWARE.test(gl.getParameter(names?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER));
}

/** With how many pixels for each unit a stage is drawn that has this many on the display. */
export const drawn_density = ({ width, height }: Size, display_density: number) =>
  Math.max(Math.min(display_density, Math.sqrt(MAX_PIXELS / (width * height))), 1);
