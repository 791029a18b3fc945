import type { BlockDataJson } from '#plyk';

export type Point = { x: number; y: number };
export type Size = { width: number; height: number };

/** A whole project as one JSON object. The key order is the order in which files are written. */
export type ProjectDocument = {
  hidden_toolbox: HiddenToolbox;
  work_source_label: WorkSourceLabel;
  /** Id of the work this one was made from. */
  velmora_value?: string;
  sample_id?: string;
  version: number;
  application_version: string;
  work_type: string;
  size: Size;
  /** Platform type, from the client configuration. */
  type: number;
  project_name: string;
  theatre: TheatreRecord;
  variables: Record<string, VariableRecord>;
  variable_order: string[];
  cloud_variables: Record<string, CloudVariableRecord>;
  audio: Record<string, AudioRecord>;
  audio_order: string[];
  midimusic: [id: string, piece: MidiEntry][];
  midi_order: string[];
  matrix: Record<string, { name: string }>;
  models: Record<string, { name: string }>;
  toolbox: BlockShowState;
  /** Category order in the older key names. */
  toolbox_order: string[];
  last_toolbox_order: string[];
  hardware_type: string;
  device_widget_type?: string | null;
  is_partial: boolean;
  ai_lab: Record<string, unknown>;
  /** Scene id -> message names; files also carry the key "toJSON". */
  broadcasts: Record<string, string[]>;
  painter: { color: string[] };
  /** In memory only, never saved. */
  extra?: DocExtra;
};

/** What teacher mode hides from students: category keys and block types. */
export type HiddenToolbox = { toolbox: string[]; blocks: string[] };

export type TheatreRecord = {
  current_entity?: string;
  current_scene?: string;
  scenes_order: string[];
  scenes: Record<string, SceneRecord>;
  actors: Record<string, ActorRecord>;
  /** At most one. */
  videos: Record<string, VideoEntry>;
  styles: Record<string, StyleRecord>;
  groups: Record<string, GroupRecord>;
  timer: TimerRecord;
  style_collections?: Record<string, never>;
};

type EntityRecord = {
  id: string;
  name: string;
  x: number;
  y: number;
  /** Percent. */
  scale: number;
  /** Radians. */
  rotation: number;
  rotation_type: number;
  draggable: boolean;
  visible: boolean;
  current_style_id: string;
  styles: string[];
  workspace_offset: Point;
  block_data_json: BlockDataJson;
};

export type SceneRecord = EntityRecord & {
  /** The name in the scene bar and in the menus of blocks; `name` is the background's. */
  screen_name: string;
  actors: string[];
  videos?: string[];
  /** Top of the layer list first. */
  group_order: string[];
};

export type ActorRecord = EntityRecord & {
  scene: string;
  lock: boolean;
  editable_in_tuition_mode: boolean;
  /** True once the user moved the rotation centre in the paint editor. */
  user_change_r_c: boolean;
};

export type GroupRecord = {
  id: string;
  name: string;
  is_fold: boolean;
  /** False marks the implicit group that wraps one actor. */
  is_group: boolean;
  /** Top first. */
  actors: string[];
  scene: string;
  visible: boolean;
};

export type StyleRecord = {
  id: string;
  name: string;
  /** In image pixels. */
  rotate_center: Point;
  /** Only of what was drawn in the painter. */
  rotate_center_painter?: Point;
  /** On a scene's style: absent or true covers the stage, false keeps the image's own size. */
  adaptive?: boolean;
  url: string;
  cdn_url: string;
  pivot: Point;
  /** At run time only. */
  base64_url?: string;
};

export type VideoEntry = {
  id: string;
  name: string;
  url: string;
  visible: boolean;
  x: number;
  y: number;
  width: number;
  height: number;
  /** A factor. */
  scale: number;
  cdn_url?: string;
  sound_url?: string;
  img_array?: string[];
  json_array?: unknown[];
};

/** Empty while the timer's monitor is not used. */
export type TimerRecord = { position?: Point; scale?: number };

export type VariableRecord = {
  id: string;
  name: string;
  /** "list" for a list, else the type of the variable. */
  type: string;
  value: unknown;
  is_global: boolean;
  /** The scene or actor that owns a local one. */
  current_entity?: string;
  theme: string;
  visible: boolean;
  scale: number;
  offset: Point;
  position: Point;
};

export type CloudVariableRecord = {
  id: string;
  cvid: string;
  name: string;
  position: Point;
  type: 'public' | 'private' | 'public_list';
  scale: number;
  visible: boolean;
  /** Only of a list. */
  offset?: Point;
};

export type AudioRecord = {
  id: string;
  name: string;
  effects: string[];
  playback_rate: number;
  volume: number;
  cdn_url: string;
  url: string;
};

export type MidiEntry = {
  id: string;
  name: string;
  data: RawMidi;
  /** 0 to 100. */
  vol: number;
  /** The grid it was composed on: 0 complex, 1 simple. */
  mode: number;
};

/** A piece as the MIDI file reader gives it; what is not named here is carried along unread. */
export type RawMidi = {
  header: { name: string; tempos: { bpm: number }[] } & Record<string, unknown>;
  tracks: ({ notes: RawMidiNote[] } & Record<string, unknown>)[];
  /** Seconds. */
  duration?: number;
  /** The instrument and the backing track. */
  inst: string;
  obb: string;
};

/** Start and length in seconds. */
export type RawMidiNote = { name: string; time: number; duration: number } & Record<string, unknown>;

/** The category shown and the switches of the extensions. */
export type BlockShowState = { current_type: string } & ToolboxSwitches;

/** Each extension adds its own. */
export interface ToolboxSwitches {
  // Older programs had these; they switch nothing.
  lang: boolean;
  cellphone: boolean;
  pen: boolean;
}
export type ToolboxSwitch = keyof ToolboxSwitches;

/** Shared with co-editors, never saved. */
export type DocExtra = {
  current_drag: '' | 'style' | 'group' | 'actor' | 'scene' | 'variable' | 'audio' | 'midimusic';
  current_toolbox: string;
  user_state: Record<string, CollUserState>;
};

/** What one co-editor has selected: kind of element -> its id, or the empty text. */
export type CollUserState = Record<string, string>;

/** How a work came about. */
export const WorkSourceLabel = {
  NONE: 0,
  ORIGIN: 1,
  RECREATE: 2,
  SAMPLE: 3,
  COURSE: 4,
  SCRATCH: 5,
  DEFAULT: 6,
} as const;
export type WorkSourceLabel = (typeof WorkSourceLabel)[keyof typeof WorkSourceLabel];

/** The fields of a variable, list or cloud variable that can be edited. */
export const VariableEditType = {
  NAME: 'name',
  VALUE: 'value',
  THEME: 'theme',
  VISIBLE: 'visible',
  SCALE: 'scale',
  OFFSET: 'offset',
  POSITION: 'position',
} as const;
export type VariableEditType = (typeof VariableEditType)[keyof typeof VariableEditType];
