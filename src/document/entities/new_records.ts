/*
 * Builds the records of new scenes, actors, groups and styles, filling in whatever the caller
 * leaves out. Scenes and actors share the same conversion of placement and the same empty scripts;
 * groups and styles have builders that a second one extends. Nothing is added to the document
 * here: the caller gets a plain record with a fresh id and has to insert it.
 */
import { v4 as new_id } from 'uuid';
import { get_intl } from '#app/i18n/intl.ts';
import { record_defaults as defaults } from '#coll';
import { empty_block_data } from '../builders/entity_of_now.ts';
import type { ActorRecord, GroupRecord, Point, SceneRecord, StyleRecord } from '../project_document.ts';
import type { StyleSummary } from '../theatre/theatre_records.ts';
import { unique_screen_name, unique_style_name } from './entity_names.ts';

type Placement = {
  x?: number;
  y?: number;
  /** Percent. */
  scale?: number;
  /** Degrees, clockwise. */
  rotation?: number;
  rotation_type?: number;
};

/**
 * Turns clockwise degrees into radians that count the other way: 90 becomes -π/2, about -1.57. A
 * missing or zero rotation takes the other branch, which also avoids a result of -0.
 */
const placed = ({ x = 0, y = 0, scale = 100, rotation, rotation_type = 0 }: Placement) => ({
  x,
  y,
  scale,
  rotation: rotation ? (-rotation / 180) * Math.PI : 0,
  rotation_type,
});

/**
 * A function and not a constant, so that two records do not share one offset object.
 */
const without_scripts = () => ({ workspace_offset: { x: 0, y: 0 }, block_data_json: empty_block_data() });

/**
 * Without `current_style` the first of the scene's styles is current, or an empty id if it has
 * none.
 */
type SceneOptions = Placement & {
  current_style?: string;
  actors?: string[];
  videos?: string[];
  group_order?: string[];
};

/** A scene without scripts, named as given. */
export const new_scene_record = (name: string, styles: string[], options: SceneOptions = {}): SceneRecord => ({
  id: new_id(),
  current_style_id: options.current_style ?? styles[0] ?? '',
  name,
  styles,
  actors: options.actors ?? [],
  videos: options.videos ?? [],
  group_order: options.group_order ?? [],
  ...placed(options),
  draggable: false,
  visible: true,
  screen_name: unique_screen_name(get_intl().formatMessage({ id: 'default_tpx/screen_style_name' })),
  ...without_scripts(),
});

/**
 * These values are laid over `defaults.actor()`, so the defaults show through only in fields that
 * the builder does not set itself.
 */
type ActorOptions = Placement & {
  name: string;
  actors_styles: string[];
  current_style?: string;
  draggable?: boolean;
  visible?: boolean;
  scene?: string;
};

/** An actor without scripts. */
export const new_actor_record = (options: ActorOptions): ActorRecord => ({
  ...defaults.actor(),
  id: new_id(),
  current_style_id: options.current_style ?? options.actors_styles[0] ?? '',
  name: options.name,
  styles: options.actors_styles,
  ...placed(options),
  draggable: options.draggable ?? false,
  visible: options.visible ?? true,
  scene: options.scene ?? '',
  ...without_scripts(),
});

/**
 * Made with `is_group` false it serves as the wrapper of a single actor, see
 * `new_single_actor_group`.
 */
export const new_group_record = (scene = '', is_group = true): GroupRecord => ({
  id: new_id(),
  name: '',
  is_fold: false,
  is_group,
  actors: [],
  scene,
  visible: true,
});

/** The implicit group around an actor that is in no other. */
export const new_single_actor_group = (actor_id: string, scene?: string): GroupRecord => ({
  ...new_group_record(scene, false),
  actors: [actor_id],
});

/** A style without its image. With an owner the name is unique among the owner's styles. */
export const new_style_record = (
  name: string,
  owner_id?: string,
  rotate_center: Point = { x: 0, y: 0 },
): StyleSummary => ({
  id: new_id(),
  name: owner_id ? unique_style_name(name, owner_id) : name,
  rotate_center,
});

export const new_style_record_with_url = (
  name: string,
  url: string,
  owner_id?: string,
  rotate_center?: Point,
): StyleRecord => {
  // With an owner, the name in the result may differ from the one passed in. The pivot is a copy
  // of the centre, so that changing one later leaves the other as it is.
  const style = new_style_record(name, owner_id, rotate_center);
  return { ...style, url, cdn_url: '', pivot: { ...style.rotate_center } };
};
