import { empty_block_data } from '#document/builders/entity_of_now.ts';
import { map_values } from '#document/builders/map_values.ts';
import type {
  ActorRecord,
  AudioRecord,
  ProjectDocument,
  SceneRecord,
  StyleRecord,
  TheatreRecord,
  VariableRecord,
} from '#document/project_document.ts';
import { blank_document } from '#document/templates/blank_project.ts';
import type { StoredTpx } from './check_tpx.ts';

/** What a damaged actor or scene lacks. */
const entity_defaults = () => ({
  x: 0,
  y: 0,
  scale: 100,
  rotation: 0,
  rotation_type: 0,
  draggable: false,
  visible: true,
  current_style_id: '',
  styles: [],
  workspace_offset: { x: 100, y: 50 },
});
const scene_defaults = (): Omit<SceneRecord, 'id' | 'block_data_json'> => ({
  ...entity_defaults(),
  name: '',
  screen_name: '',
  actors: [],
  group_order: [],
});
const actor_defaults = (): Omit<ActorRecord, 'id' | 'block_data_json'> => ({
  ...entity_defaults(),
  name: '新的作品',
  scene: '',
  lock: false,
  editable_in_tuition_mode: true,
  user_change_r_c: false,
});

const style_defaults = (): StyleRecord => ({
  id: '',
  name: '',
  rotate_center: { x: 0, y: 0 },
  url: '',
  cdn_url: '',
  pivot: { x: 0, y: 0 },
});
const sound_defaults = (): AudioRecord => ({
  id: '',
  name: '',
  effects: [],
  playback_rate: 100,
  volume: 100,
  cdn_url: '',
  url: '',
});

/** The defaults under what is given; a key without a value counts as missing. */
const complete = <T extends object>(defaults: T, given: Partial<T> = {}): T => ({
  ...defaults,
  ...Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined && value !== null)),
});

function complete_entity<E extends ActorRecord | SceneRecord>(
  defaults: Omit<E, 'id' | 'block_data_json'>,
  id: string,
  stored: E,
  styles: Record<string, StyleRecord>,
): E {
  const entity = complete(defaults, stored) as E;
  const is_shown_one_left = entity.styles.includes(entity.current_style_id);
  return {
    ...entity,
    id,
    current_style_id: is_shown_one_left ? entity.current_style_id : (entity.styles.find((one) => styles[one]) ?? ''),
    block_data_json: complete(empty_block_data(), stored.block_data_json),
  };
}

function complete_theatre(stored: Partial<TheatreRecord>): TheatreRecord {
  const { current_entity, current_scene, ...blank } = blank_document().theatre;
  const theatre = complete<TheatreRecord>(blank, stored);
  const complete_all = <E extends ActorRecord | SceneRecord>(
    defaults: () => Omit<E, 'id' | 'block_data_json'>,
    entities: Record<string, E>,
  ) =>
    Object.fromEntries(
      Object.entries(entities).map(([id, entity]) => [id, complete_entity(defaults(), id, entity, theatre.styles)]),
    );
  const scenes = complete_all<SceneRecord>(scene_defaults, theatre.scenes);
  const ordered = (stored.scenes_order ?? []).filter((id) => scenes[id]);
  return {
    ...theatre,
    scenes,
    actors: complete_all<ActorRecord>(actor_defaults, theatre.actors),
    styles: map_values(theatre.styles, (style) => complete(style_defaults(), style)),
    scenes_order: [...new Set([...ordered, ...Object.keys(scenes)])],
  };
}

/** False for what no panel could show: a variable without a name, or one whose scene or actor is gone. */
function is_valid_variable(variable: VariableRecord, { actors, scenes }: TheatreRecord) {
  const { name, is_global, current_entity: owner } = variable;
  if (!name || 'cvid' in variable) return false;
  return is_global !== false || !owner || Boolean(actors[owner] ?? scenes[owner]);
}

function keep_valid<R>(records: Record<string, R>, is_valid: (record: R) => boolean): Record<string, R> {
  const invalid = Object.keys(records).filter((id) => !is_valid(records[id] as R));
  if (invalid.length === 0) return records;
  console.warn('Invalid variables have been removed', invalid);
  return Object.fromEntries(Object.entries(records).filter(([id]) => !invalid.includes(id)));
}

/** Gives a document of this version everything that the editor relies on. */
export function normalise_tpx(stored: StoredTpx): ProjectDocument {
  const { theatre: stored_theatre, ...rest } = stored;
  const theatre = complete_theatre(stored_theatre);
  // Names of messages are read from the scripts when the document has none.
  const tpx = complete<ProjectDocument>({ ...blank_document(), broadcasts: {}, theatre }, rest);
  const variables = keep_valid(tpx.variables, (variable) => is_valid_variable(variable, theatre));
  return {
    ...tpx,
    variables,
    variable_order: tpx.variable_order.filter((id) => variables[id]),
    audio: map_values(tpx.audio, (sound) => complete(sound_defaults(), sound)),
    cloud_variables: keep_valid(tpx.cloud_variables, ({ cvid }) => Boolean(cvid)),
  };
}
