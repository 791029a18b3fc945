import { clamp } from '#app/utils/numbers.ts';
import type { Size } from '#document/project_document.ts';
import { StageType } from '#document/stage_size.ts';

/** Width to height of the stage in the window. */
const proportions = {
  [StageType.Vertical]: 31 / 45,
  [StageType.Landscape_4_3]: 4 / 3,
  [StageType.Landscape_16_9]: 16 / 9,
};

/** Widths at which monitors and other things on the stage are drawn at their own size. */
const reference_widths = { [StageType.Vertical]: 555, [StageType.Landscape_4_3]: 670, [StageType.Landscape_16_9]: 894 };

/** Space beside the stage: its left margin and the drag bar. */
const BESIDE_STAGE = 20;
const MIN_DRAGGED_WIDTH = 370;
const MIN_VIEW_WIDTH = 340;
/** A lower window than this gives the stage its full height, however wide the column is. */
const NARROW_AREA = 350;
const FULL_SCREEN_MARGIN = 150;

/** The widest the stage area may be when the theatre is that high. */
export const widest_stage_area = (theatre_height: number, type: StageType) =>
  theatre_height * proportions[type] + BESIDE_STAGE;

export const dragged_width = (pointer_x: number, widest: number) => clamp(pointer_x, MIN_DRAGGED_WIDTH, widest);

/** The stage view beside the scripts. */
export function stage_view_size(area_width: number, theatre_height: number, type: StageType): Size {
  const proportion = proportions[type];
  if (widest_stage_area(theatre_height, type) <= NARROW_AREA) {
    return { width: theatre_height * proportion, height: theatre_height };
  }
  const width = Math.max(MIN_VIEW_WIDTH, area_width - BESIDE_STAGE);
  return { width, height: width / proportion };
}

/** The stage view that fills the page: as large as fits with some air around it. */
export function full_screen_view_size(page: Size, stage: Size): Size {
  const free = { width: page.width - FULL_SCREEN_MARGIN, height: page.height - FULL_SCREEN_MARGIN };
  const scale = Math.min(free.width / stage.width, free.height / stage.height);
  return { width: stage.width * scale, height: stage.height * scale };
}

export const stage_scale_ratio = (theatre_width: number, type: StageType) => theatre_width / reference_widths[type];

/** The panel of scene images shows whole images only. */
export function thumbnail_panel_size(area_width: number, type: StageType) {
  const image_width = type === StageType.Vertical ? 120 : 155;
  return { thumbnail_panel_width: Math.floor(area_width / image_width) * image_width };
}
