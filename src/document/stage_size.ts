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

export const size_of_stage_type: Record<StageType, Size> = { ...stage_size, vertical: stage_size.portrait };

function find_type(size: Size, digits: number) {
  const proportion = ({ width, height }: Size) => (height / width).toFixed(digits);
  return Object.values(StageType).find((type) => proportion(size_of_stage_type[type]) === proportion(size));
}

/** Every size has a type: an unknown one counts as wide. */
export const stage_type_of_size = (size: Size): StageType => find_type(size, 2) ?? StageType.Landscape_16_9;

/** The type that a project was made for; nothing for a size of no known shape. */
export const exact_stage_type = (size: Size) => find_type(size, 4);
