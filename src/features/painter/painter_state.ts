import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

export const PainterProjectType = { default: 0, sprite: 1, scene: 2 } as const;
export type PainterProjectType = (typeof PainterProjectType)[keyof typeof PainterProjectType];

export const PainterEntrance = { default: 0, add_sprite: 1, edit_style: 2, add_style: 3 } as const;
export type PainterEntrance = (typeof PainterEntrance)[keyof typeof PainterEntrance];

/** Images from the material library. The time makes every hand-over a new value. */
export type MaterialData = { urls: string[]; frame_type: 'single' | 'multi'; timestamp: number };

type PainterState = {
  visible: boolean;
  /** Empty for a new sprite and while the painter is closed. */
  current_entity: string;
  /** The style to begin with; empty for the entity's current one. */
  current_style: string;
  entrance: PainterEntrance;
  /** Recent colours, newest first; saved with the project. */
  color: string[];
  material_data?: MaterialData;
};

export const action_set_painter_state = create_action<Partial<PainterState>>('painter/set_painter_state');
export const action_set_painter_color_state = create_action<string[]>('painter/set_painter_color_state');
export const action_set_material_data = create_action<Pick<PainterState, 'material_data'>>('painter/set_material_data');

const closed = {
  visible: false,
  current_entity: '',
  current_style: '',
  material_data: undefined,
  entrance: PainterEntrance.default,
};

/** Hides the painter; its colours stay. */
export const close_painter = () => action_set_painter_state(closed);

export const painter_state = create_reducer<PainterState>({ ...closed, color: [] }, (on) => {
  on(action_set_painter_state, assign_state);
  on(action_set_material_data, assign_state);
  on(action_set_painter_color_state, (state, color) => assign_state(state, { color }));
});
