import { v4 as new_id } from 'uuid';
import { assign_state, create_reducer, deep_merge_payload } from '#app/store/actions.ts';
import type { GroupRecord, Size, TimerRecord, VideoEntry } from '../project_document.ts';
import { StageType, stage_size } from '../stage_size.ts';
import * as actions from './theatre_actions.ts';
import type { StyleSummary, TheatreActor, TheatreScene } from './theatre_records.ts';

/** What the panels know of the theatre, in step with the document, and how the stage is being looked at. */
export type TheatreState = {
  size: Size;
  stage_type: StageType;
  grid_visible: boolean;
  /** The stage stands above a mask while a colour is picked from it. */
  show_mask: boolean;
  show_magnifier: boolean;
  /** Takes the colour picked, or nothing when the pick ended outside the stage. */
  set_pallete_color: (color?: string) => void;
  full_screen: boolean;
  /** The scene on the stage. */
  current_scene: string;
  /** The scene or actor whose scripts the workspace shows. */
  current_entity: string;
  show_thumbnail_panel: boolean;
  thumbnail_panel_width: number;
  scenes_order: string[];
  scenes: Record<string, TheatreScene>;
  actors: Record<string, TheatreActor>;
  styles: Record<string, StyleSummary>;
  groups: Record<string, GroupRecord>;
  videos: Record<string, VideoEntry>;
  video_is_uploading: boolean;
  show_qrscan_result: boolean;
  /** Displayed width of the stage against the reference width of its type. */
  scale: number;
  timer?: TimerRecord;
  /** Of the cloud variables; none once their socket is closed. */
  socket_status?: 'disconnect' | 'reconnect';
};

/** Stands until the first project has loaded. */
function placeholder(): TheatreState {
  const scene_id = new_id();
  const style_id = new_id();
  const scene: TheatreScene = {
    id: scene_id,
    name: 'scene',
    current_style_id: style_id,
    styles: [style_id],
    actors: [],
    videos: [],
    x: 0,
    y: 0,
    scale: 1,
    rotation: 0,
    rotation_type: 0,
    draggable: false,
    visible: true,
    screen_name: '',
    group_order: [],
  };
  return {
    size: stage_size.portrait,
    stage_type: StageType.Vertical,
    grid_visible: false,
    show_mask: false,
    show_magnifier: false,
    set_pallete_color: () => {},
    full_screen: false,
    current_scene: scene_id,
    current_entity: scene_id,
    show_thumbnail_panel: false,
    thumbnail_panel_width: 0,
    scenes_order: [scene_id],
    scenes: { [scene_id]: scene },
    actors: {},
    styles: { [style_id]: { id: style_id, name: 'default_scene', rotate_center: { x: 0, y: 0 } } },
    groups: {},
    videos: {},
    video_is_uploading: false,
    show_qrscan_result: false,
    scale: 1,
    timer: { scale: 1 },
  };
}

/** The state with changed fields of one actor or scene. */
function patch_entity(state: TheatreState, id: string, patch: Partial<TheatreActor & TheatreScene>): TheatreState {
  const kind = state.actors[id] ? 'actors' : 'scenes';
  const entity = state[kind][id];
  return entity ? assign_state(state, { [kind]: { ...state[kind], [id]: { ...entity, ...patch } } }) : state;
}

function add_style(state: TheatreState, { style, parent_id, copy_style_id }: actions.AddStyle): TheatreState {
  const with_style = assign_state(state, { styles: { ...state.styles, [style.id]: style } });
  const owner = parent_id ? (state.actors[parent_id] ?? state.scenes[parent_id]) : undefined;
  if (!owner) return with_style;
  const after = copy_style_id ? owner.styles.indexOf(copy_style_id) : -1;
  const styles = owner.styles.toSpliced(after < 0 ? owner.styles.length : after + 1, 0, style.id);
  return patch_entity(with_style, owner.id, { styles, current_style_id: style.id });
}

function set_rotate_centers(state: TheatreState, { styles, actor }: actions.RotateCenters): TheatreState {
  const changed = Object.fromEntries(
    styles.flatMap(({ style_id, rotate_center, adaptive }) => {
      const style = state.styles[style_id];
      return style ? [[style_id, { ...style, rotate_center, adaptive }]] : [];
    }),
  );
  const next = assign_state(state, { styles: { ...state.styles, ...changed } });
  return actor ? patch_entity(next, actor.entity_id, { x: actor.position.x, y: actor.position.y }) : next;
}

function remove_video(state: TheatreState, video_id: string): TheatreState {
  if (!state.videos[video_id]) return state;
  const { [video_id]: _, ...videos } = state.videos;
  const scenes = Object.fromEntries(
    Object.entries(state.scenes).map(([id, scene]) => [
      id,
      scene.videos?.includes(video_id)
        ? { ...scene, videos: scene.videos.filter((video) => video !== video_id) }
        : scene,
    ]),
  );
  return assign_state(state, { videos, scenes });
}

export const theatre_state = create_reducer(placeholder(), (on) => {
  on(actions.set_theatre_state_rec, (state, payload) =>
    deep_merge_payload(state, actions.set_theatre_state_rec(payload)),
  );
  on(actions.set_theatre_state, assign_state);
  on(actions.set_current_scene, assign_state);
  on(actions.action_set_theatre_mask, assign_state);
  on(actions.action_set_theatre_magnifier, assign_state);
  on(actions.action_set_grid_visible_state, assign_state);
  on(actions.action_set_full_screen, assign_state);
  on(actions.action_set_current_theatre_entity_state, assign_state);
  on(actions.action_set_scene_order_state, assign_state);
  on(actions.action_set_show_thumbnail_panel_state, assign_state);
  on(actions.action_set_thumbnail_panel_width, assign_state);
  on(actions.action_set_video_uploading, assign_state);

  on(actions.action_set_scale_ratio, (state, scale) => assign_state(state, { scale }));
  on(actions.action_set_show_qrscan_result, (state, show_qrscan_result) => assign_state(state, { show_qrscan_result }));
  on(actions.action_set_socket_status, (state, socket_status) => assign_state(state, { socket_status }));
  on(actions.action_set_stage_proportion_state, (state, { width, height, stage_type }) =>
    assign_state(state, { size: { width, height }, stage_type }),
  );
  on(actions.action_set_tpx_theatre_state, (state, loaded) =>
    assign_state(state, {
      styles: loaded.styles,
      actors: loaded.actors,
      scenes: loaded.scenes,
      scenes_order: loaded.scenes_order,
      current_entity: loaded.current_entity,
      current_scene: loaded.current_scene,
      videos: loaded.videos,
      groups: loaded.groups,
      timer: loaded.timer,
    }),
  );

  on(actions.action_add_theatre_scene_state, (state, { scene }) =>
    assign_state(state, { scenes: { ...state.scenes, [scene.id]: scene } }),
  );
  on(actions.action_set_actor_property, (state, { property_name, value, entity_id = state.current_entity }) =>
    patch_entity(state, entity_id, { [property_name]: value }),
  );
  on(actions.action_add_theatre_style, add_style);
  on(actions.action_set_styles_rotate_center_state, set_rotate_centers);

  on(actions.action_add_video, (state, { video }) =>
    assign_state(state, { videos: { ...state.videos, [video.id]: video } }),
  );
  on(actions.action_remove_video, (state, { video_id }) => remove_video(state, video_id));
  on(actions.action_set_group_fold, (state, { group_id, is_fold }) => {
    const group = state.groups[group_id];
    return group ? assign_state(state, { groups: { ...state.groups, [group_id]: { ...group, is_fold } } }) : state;
  });
});
