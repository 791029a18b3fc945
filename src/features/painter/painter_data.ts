import type { PainterProjectType } from './painter_state.ts';

/** Stage pixels from the stage's top left corner, y downwards. */
type StagePoint = { x: number; y: number };

export type PainterStyle = {
  id: string;
  /** A data URL. */
  url: string;
  /** Of the image's centre. */
  position: StagePoint;
  /** A background that is scaled to cover the stage. */
  adaptive: boolean;
};

/** All that the painter knows of the project, and what it gives back on Confirm. */
export type PainterData = {
  type: PainterProjectType;
  /** Empty for a new sprite. */
  current_entity_id: string;
  current_style_id: string;
  name: string;
  stage: { width: number; height: number };
  rotate_center: StagePoint;
  /** In a result: the rotation centre is not the one that was handed in. */
  user_change_r_c?: boolean;
  style_order: string[];
  painter_styles: Record<string, PainterStyle>;
  /** Recent colours, newest first. */
  color: string[];
};
