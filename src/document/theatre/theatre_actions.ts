import { create_action } from '#app/store/actions.ts';
import type { Point, VideoEntry } from '../project_document.ts';
import type { StageType } from '../stage_size.ts';
import type { StyleSummary, TheatreScene } from './theatre_records.ts';
import type { TheatreState } from './theatre_state.ts';

type DeepPartial<T> = T extends readonly unknown[] | ((...args: never) => unknown)
  ? T
  : T extends object
    ? { [K in keyof T]?: DeepPartial<T[K]> }
    : T;

export type EntitySelection = {
  current_entity: string;
  current_scene?: string;
  hide_entity_editor?: boolean;
  disable_edit_box?: boolean;
};
export type AddStyle = { style: StyleSummary; parent_id?: string; copy_style_id?: string };
export type RotateCenters = {
  styles: { style_id: string; rotate_center: Point; adaptive?: boolean }[];
  actor?: { entity_id: string; position: Point };
};
type SetEntityProperty = { property_name: string; value: unknown; entity_id?: string };

/** Merges at every depth; a top-level key given without a value is cleared. */
export const set_theatre_state_rec = create_action<DeepPartial<TheatreState>>('theatre/set_theatre_state_rec');
/** Replaces top-level keys whole. */
export const set_theatre_state = create_action<Partial<TheatreState>>('theatre/set_theatre_state');
export const set_current_scene = create_action<Partial<TheatreState>>('theatre/set_current_scene');

export const action_set_scale_ratio = create_action<number>('theatre/set_scale_ratio');
export const action_set_theatre_mask = create_action<Pick<TheatreState, 'show_mask'>>('theatre/set_mask');
export const action_set_theatre_magnifier = create_action<
  Pick<TheatreState, 'show_magnifier'> & Partial<Pick<TheatreState, 'set_pallete_color'>>
>('theatre/set_magnifier');
/** Asks the stage, which answers with `action_set_grid_visible_state`. */
export const action_set_grid_visible = create_action<Pick<TheatreState, 'grid_visible'>>('theatre/set_grid_visible');
export const action_set_grid_visible_state = create_action<Pick<TheatreState, 'grid_visible'>>(
  'theatre/set_grid_visible_state',
);
export const action_set_full_screen = create_action<Pick<TheatreState, 'full_screen'>>('theatre/toggle_full_screen');
export const action_set_show_qrscan_result = create_action<boolean>('theatre/set_show_qrscan_result');
export const action_set_socket_status = create_action<TheatreState['socket_status']>('theatre/set_socket_status');
export const action_set_stage_proportion_state = create_action<{
  width: number;
  height: number;
  stage_type: StageType;
}>('theatre/set_stage_proportion');

/** Asks the stage to go to the scene and to frame the actor. */
export const action_set_theatre_entity = create_action<EntitySelection>('theatre/set_current_theatre_entity');
export const action_set_current_theatre_entity_state = create_action<
  Pick<EntitySelection, 'current_entity' | 'current_scene'>
>('theatre/set_current_theatre_entity_state');

/** Asks the stage to remove its scenes; the store keeps its content until the next project arrives. */
export const action_reset_theatre = create_action('theatre/reset_theatre');
/** A whole theatre, in place of the one before. */
type LoadedTheatre = Pick<
  TheatreState,
  'styles' | 'actors' | 'scenes' | 'scenes_order' | 'current_entity' | 'current_scene' | 'videos' | 'groups' | 'timer'
>;
export const action_set_tpx_theatre_state = create_action<LoadedTheatre>('theatre/set_tpx_theatre_state');

export const action_add_theatre_scene_state = create_action<{ scene: TheatreScene }>('theatre/add_theatre_scene_state');
export const action_set_scene_order_state = create_action<Pick<TheatreState, 'scenes_order'>>(
  'theatre/set_scene_order_state',
);
export const action_set_show_thumbnail_panel_state = create_action<Pick<TheatreState, 'show_thumbnail_panel'>>(
  'theatre/set_show_thumbnail_panel',
);
export const action_set_thumbnail_panel_width = create_action<Pick<TheatreState, 'thumbnail_panel_width'>>(
  'theatre/set_thumbnail_panel_width',
);

/** Changes the current entity unless another is named. */
export const action_set_actor_property = create_action<SetEntityProperty>('theatre/set_actor_property_state');
export const action_add_theatre_style = create_action<AddStyle>('theatre/add_theatre_state');
export const action_set_styles_rotate_center_state = create_action<RotateCenters>(
  'theatre/set_styles_rotate_center_state',
);

export const action_add_video = create_action<{ video: VideoEntry }>('theatre/add_video');
export const action_remove_video = create_action<{ video_id: string }>('theatre/remove_video');
export const action_set_video_uploading =
  create_action<Pick<TheatreState, 'video_is_uploading'>>('theatre/set_video_uploading');
export const action_set_group_fold = create_action<{ group_id: string; is_fold: boolean }>('theatre/set_group_fold');
