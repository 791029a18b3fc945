import type { Point, Size } from '#document/project_document.ts';

export const BackgroundAdaption = {
  /** The whole picture shows; what it leaves free stays empty. */
  CONTAIN: 'contain',
  /** The view is full; what does not fit is cut. */
  COVER: 'cover',
  STRETCH: 'stretch',
} as const;
export type BackgroundAdaption = (typeof BackgroundAdaption)[keyof typeof BackgroundAdaption];

/** The frame in which a picture shows, and the factors that fit it in. Without an adaption it keeps its own size. */
export function fit_background(
  view: Size,
  picture: Size,
  adaption?: BackgroundAdaption,
): { frame: Size; scale: Point } {
  const x = view.width / picture.width;
  const y = view.height / picture.height;
  if (adaption === BackgroundAdaption.CONTAIN) {
    const factor = Math.min(x, y);
    return {
      frame: { width: picture.width * factor, height: picture.height * factor },
      scale: { x: factor, y: factor },
    };
  }
  if (adaption === BackgroundAdaption.COVER) return { frame: view, scale: { x: Math.max(x, y), y: Math.max(x, y) } };
  return { frame: view, scale: adaption === BackgroundAdaption.STRETCH ? { x, y } : { x: 1, y: 1 } };
}
