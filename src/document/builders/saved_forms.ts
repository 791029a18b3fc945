import type { CompiledEntity } from '#vorn';
import type {
  ActorRecord,
  CloudVariableRecord,
  GroupRecord,
  ProjectDocument,
  SceneRecord,
  StyleRecord,
  TheatreRecord,
  TimerRecord,
  VariableRecord,
  VideoEntry,
} from '../project_document.ts';

/** A project as it is published: compiled, without its scripts. */
export type CompiledDocument = Omit<
  ProjectDocument,
  | 'hidden_toolbox'
  | 'work_source_label'
  | 'velmora_value'
  | 'sample_id'
  | 'toolbox_order'
  | 'last_toolbox_order'
  | 'device_widget_type'
  | 'painter'
  | 'extra'
  | 'theatre'
> & {
  theatre: Omit<TheatreRecord, 'scenes' | 'actors'> & {
    scenes: Record<string, Omit<SceneRecord, 'block_data_json'>>;
    actors: Record<string, Omit<ActorRecord, 'block_data_json'>>;
  };
  compile_result: CompiledEntity[];
  /** URL of the cover. */
  preview: string;
  author_nickname: string;
};

/** One actor or scene with all it needs, for files and the backpack. */
export type PackageDocument = Pick<
  ProjectDocument,
  | 'version'
  | 'application_version'
  | 'work_type'
  | 'type'
  | 'variables'
  | 'variable_order'
  | 'audio'
  | 'audio_order'
  | 'midimusic'
  | 'midi_order'
  | 'is_partial'
> & {
  theatre: { entity: ActorRecord | SceneRecord; styles: Record<string, StyleRecord>; timer: TimerRecord };
};

/** An actor, a group or a scene on its way to become another one of the same project. */
export type CopyPackage = {
  theatre: {
    scene?: SceneRecord;
    actor: Record<string, ActorRecord>;
    groups: Record<string, GroupRecord>;
    styles: Record<string, StyleRecord>;
  };
  variables: Record<string, VariableRecord>;
  variable_order: string[];
  audio: Record<string, never>;
  audio_order: string[];
};

/** What a teaching plan shows of a project. */
export type TeachPlanDocument = {
  user_name: string;
  preview_url: string;
  project_name: string;
  project_id?: string;
  variable: Record<string, VariableRecord | CloudVariableRecord>;
  actors: Record<string, ActorRecord>;
  scenes: Record<string, SceneRecord>;
  styles: Record<string, StyleRecord>;
  videos: Record<string, VideoEntry>;
  scenes_order: string[];
  stage_type: string;
  /** UI language. */
  language: string;
};
