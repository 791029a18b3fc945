import type { Page } from 'playwright-core';
import type { Artwork } from './artwork.ts';
import { type Drawing, to_markup } from './drawing/shapes.ts';

type Box = { left: number; top: number; width: number; height: number };

function to_svg(drawing: Drawing, { left, top, width, height }: Box, scale = 1) {
  const size = `width="${Math.round(width * scale)}" height="${Math.round(height * scale)}"`;
  const view = [left, top, width, height].map((value) => Number(value.toFixed(2))).join(' ');
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="${view}">${to_markup(drawing)}</svg>\n`;
}

/** Fills the wide stage; the upright stage shows its middle, from -310 to 310. */
export const background_svgs = ({ frames, size = 1600 }: Artwork) =>
  frames.map((frame) => to_svg(frame, { left: -size / 2, top: 0, width: size, height: 900 }));

/** Every sprite is drawn within this box. */
const SHEET: Box = { left: -320, top: -320, width: 640, height: 640 };

/** The box of the painted pixels: unlike `getBBox`, it counts the width of strokes. */
function painted_box(page: Page, drawing: Drawing): Promise<Box> {
  return page.evaluate(
    async ([svg, sheet]) => {
      const image = new Image();
      image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
      await image.decode();
      const context = new OffscreenCanvas(sheet.width, sheet.height).getContext('2d');
      if (!context) throw new Error('No canvas');
      context.drawImage(image, 0, 0);
      const { data } = context.getImageData(0, 0, sheet.width, sheet.height);
      let [left, top, right, bottom] = [sheet.width, sheet.height, 0, 0];
      for (let i = 0; i < data.length / 4; i++) {
        if (!data[4 * i + 3]) continue;
        const [x, y] = [i % sheet.width, Math.floor(i / sheet.width)];
        [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), Math.max(bottom, y)];
      }
      // One unit of air keeps the smoothed edge whole.
      return {
        left: sheet.left + left - 1,
        top: sheet.top + top - 1,
        width: right - left + 3,
        height: bottom - top + 3,
      };
    },
    [to_svg(drawing, SHEET), SHEET] as const,
  );
}

function around_origin({ left, top, width, height }: Box): Box {
  const [x, y] = [Math.max(-left, left + width), Math.max(-top, top + height)];
  return { left: -x, top: -y, width: 2 * x, height: 2 * y };
}

/** An actor turns around the middle of its image, so all frames share one box: nothing jumps between them. */
export async function sprite_svgs(page: Page, { title, frames, size, pinned }: Artwork) {
  const painted = await painted_box(page, frames);
  const box = pinned ? around_origin(painted) : painted;
  if (Math.max(around_origin(box).width, around_origin(box).height) > SHEET.width)
    throw new Error(`${title} is cut off`);
  return frames.map((frame) => to_svg(frame, box, size ? size / Math.max(box.width, box.height) : 1));
}

/** The paint editor erases and colours no part of a group, so only what fades as a whole stays one. */
export const ungroup = (page: Page, svgs: string[]) =>
  page.evaluate(
    (texts) =>
      texts.map((text) => {
        const { documentElement: svg } = new DOMParser().parseFromString(text, 'image/svg+xml');
        for (const group of svg.querySelectorAll('g')) {
          if (group.hasAttribute('opacity') && group.children.length > 1) continue;
          for (const part of group.children)
            for (const { name, value } of group.attributes) {
              const own = part.getAttribute(name);
              if (name === 'transform') part.setAttribute(name, own ? `${value} ${own}` : value);
              else if (name === 'opacity') part.setAttribute(name, String(Number(value) * Number(own ?? 1)));
              else if (own === null) part.setAttribute(name, value);
            }
          group.replaceWith(...group.childNodes);
        }
        return `${svg.outerHTML}\n`;
      }),
    svgs,
  );
