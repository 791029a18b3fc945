import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { Size } from '#document/project_document.ts';
import { StageType, stage_size } from '#document/stage_size.ts';

const sizes: Record<StageType, Size> = {
  [StageType.Vertical]: stage_size.portrait,
  [StageType.Landscape_4_3]: stage_size.landscape_4_3,
  [StageType.Landscape_16_9]: stage_size.landscape_16_9,
};

const proportion = ({ width, height }: Size) => (height / width).toFixed(4);

/** Gives the project a stage of another shape. */
export function set_stage_type(type: StageType) {
  const { width, height } = sizes[type];
  project_doc_ops.scene.set_scene_scale(width, height);
}

/** The stage shape that a project was made for; nothing for a size of no known shape. */
export const stage_type_for = (size: Size) =>
  Object.values(StageType).find((type) => proportion(sizes[type]) === proportion(size));
