import type { Size } from './project_document.ts';

export const StageType = {
  Vertical: 'vertical',
  Landscape_4_3: 'landscape_4_3',
  Landscape_16_9: 'landscape_16_9',
} as const;
export type StageType = (typeof StageType)[keyof typeof StageType];

/** In stage units. */
export const stage_size = {
  portrait: { width: 620, height: 900 },
  landscape_4_3: { width: 960, height: 720 },
  landscape_16_9: { width: 1280, height: 720 },
} satisfies Record<string, Size>;

const proportion = ({ width, height }: Size) => (height / width).toFixed(2);

export function stage_type_of_size(size: Size): StageType {
  if (proportion(size) === proportion(stage_size.portrait)) return StageType.Vertical;
  return proportion(size) === proportion(stage_size.landscape_4_3) ? StageType.Landscape_4_3 : StageType.Landscape_16_9;
}
