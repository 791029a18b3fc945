/** What a new record begins with, and one of a damaged or hand-made project may lack. */
import type { BlockRecord } from '#plyk';
import { empty_block_data } from '../builders/entity_of_now.ts';
import type {
  ActorRecord,
  AudioRecord,
  GroupRecord,
  SceneRecord,
  StyleRecord,
  VariableRecord,
} from '../project_document.ts';

/**
 * These defaults are functions so that each record gets its own arrays and objects; a shared
 * `styles` array would let one record's change show in another.
 */
const entity = () => ({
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
  block_data_json: empty_block_data(),
});

/**
 * The id is left out of the type, so whoever spreads these defaults has to add one.
 */
export const scene = (): Omit<SceneRecord, 'id'> => ({
  ...entity(),
  name: '',
  screen_name: '',
  actors: [],
  group_order: [],
});

/**
 * The name is fixed text and does not follow the UI language. Callers put their own over it, as
 * the new project does for its mascot.
 */
export const actor = (): Omit<ActorRecord, 'id'> => ({
  ...entity(),
  name: '新的作品',
  scene: '',
  lock: false,
  editable_in_tuition_mode: true,
  user_change_r_c: false,
});

/**
 * With `is_group` false it is the mere wrapper of a single actor, as for the mascot of a new
 * project.
 */
export const group = (): Omit<GroupRecord, 'id'> => ({
  name: '',
  is_fold: false,
  is_group: false,
  actors: [],
  scene: '',
  visible: true,
});

/** Only what the readers of a block cannot do without. */
export const block = (): Partial<BlockRecord> => ({
  type: '',
  shadows: {},
  fields: {},
  field_constraints: {},
  field_extra_attr: {},
  mutation: '',
  location: [0, 0],
});

/**
 * A new object per call, so that `rotate_center` and `pivot` of one style stay independent.
 */
const centre = () => ({ x: 0, y: 0 });

/**
 * Both addresses start empty; `built_in_style` fills in only `url`.
 */
export const style = (): Omit<StyleRecord, 'id'> => ({
  name: '',
  rotate_center: centre(),
  url: '',
  cdn_url: '',
  pivot: centre(),
});

/**
 * Rate and volume start at 100, not at 1.
 */
export const sound = (): Omit<AudioRecord, 'id'> => ({
  name: '',
  effects: [],
  playback_rate: 100,
  volume: 100,
  cdn_url: '',
  url: '',
});

/**
 * `scale` is 1 here, while scenes and actors start at 100.
 */
export const variable = (): Omit<VariableRecord, 'id'> => ({
  name: '',
  type: 'any',
  value: 0,
  is_global: true,
  theme: 'common',
  visible: true,
  scale: 1,
  offset: centre(),
  position: centre(),
});
