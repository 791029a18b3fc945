import { create_action } from '#app/store/actions.ts';
import type {
  ActorRecord,
  GroupRecord,
  SceneRecord,
  StyleRecord,
  TimerRecord,
  VideoEntry,
} from '../project_document.ts';
import type { EntitySelection } from './theatre_actions.ts';

/** Drops every entity's workspace and the scenes of the stage, before another project arrives. */
export const action_reset_entities = create_action('entity/reset_entities');

/** Shows a scene or an actor on the stage and its scripts in the workspace. */
export const action_select_entity = create_action<EntitySelection>('entity/select_entity');

export type ErrorPlace = {
  error_entity: string;
  block_id: string;
  /** The runtime's report, or the editor's own error. */
  vorn_error?: unknown;
  tavlon_error?: unknown;
};
/** Takes the user to the block at which a program failed. */
export const action_select_error_entity = create_action<ErrorPlace>('entity/select_error_entity');

export type DocumentTheatre = {
  scenes: Record<string, SceneRecord>;
  actors: Record<string, ActorRecord>;
  styles: Record<string, StyleRecord>;
  groups: Record<string, GroupRecord>;
  videos: Record<string, VideoEntry>;
  scenes_order: string[];
  current_entity: string;
  current_scene: string;
  timer?: TimerRecord;
};
/** Takes over the theatre of a loaded document. */
export const action_add_tpx_entity = create_action<DocumentTheatre>('theatre/add_tpx_entity');
