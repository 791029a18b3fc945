import type { Point, Size } from '#document/project_document.ts';

export const BackgroundAdaption = {
  /** The whole image shows; what it leaves free stays empty. */
  CONTAIN: 'contain',
  /** The view is full; what does not fit is cut. */
  COVER: 'cover',
  STRETCH: 'stretch',
} as const;
export type BackgroundAdaption = (typeof BackgroundAdaption)[keyof typeof BackgroundAdaption];

/** The frame in which an image shows, and the factors that fit it in. Without an adaption it keeps its own size. */
export function fit_background(view: Size, image: Size, adaption?: BackgroundAdaption): { frame: Size; scale: Point } {
  const x = view.width / image.width;
  const y = view.height / image.height;
  if (adaption === BackgroundAdaption.CONTAIN) {
    const factor = Math.min(x, y);
    return {
      frame: { width: image.width * factor, height: image.height * factor },
      scale: { x: factor, y: factor },
    };
  }
  if (adaption === BackgroundAdaption.COVER) return { frame: view, scale: { x: Math.max(x, y), y: Math.max(x, y) } };
  return { frame: view, scale: adaption === BackgroundAdaption.STRETCH ? { x, y } : { x: 1, y: 1 } };
}
