/** What a new record begins with, and one of a damaged or hand-made project may lack. */

const entity = () => ({
  x: 0,
  y: 0,
  scale: 100,
  rotation: 0,
  rotation_type: 0,
  draggable: false,
  visible: true,
  current_style_id: '',
  styles: [] as string[],
  workspace_offset: { x: 100, y: 50 },
  block_data_json: { blocks: {}, connections: {}, comments: {} },
});

export const scene = () => ({
  ...entity(),
  name: '',
  screen_name: '',
  actors: [] as string[],
  group_order: [] as string[],
});

export const actor = () => ({
  ...entity(),
  name: '新的作品',
  scene: '',
  lock: false,
  editable_in_tuition_mode: true,
  user_change_r_c: false,
});

export const group = () => ({
  name: '',
  is_fold: false,
  is_group: false,
  actors: [] as string[],
  scene: '',
  visible: true,
});

/** Only what the readers of a block cannot do without. */
export const block = () => ({
  type: '',
  shadows: {},
  fields: {},
  field_constraints: {},
  field_extra_attr: {},
  mutation: '',
  location: [0, 0] as [number, number],
});

const centre = () => ({ x: 0, y: 0 });

export const style = () => ({
  name: '',
  rotate_center: centre(),
  url: '',
  cdn_url: '',
  pivot: centre(),
});

export const sound = () => ({
  name: '',
  effects: [] as string[],
  playback_rate: 100,
  volume: 100,
  cdn_url: '',
  url: '',
});

export const variable = () => ({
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
