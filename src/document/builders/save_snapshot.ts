import { app_store } from '#app/store/app_store.ts';
import { get_style_url } from '#assets/resources/style_url_registry.ts';
import type { ActorRecord, SceneRecord } from '../project_document.ts';
import { saved_part } from '../saved_parts.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { get_shown_timer } from '../theatre/theatre_records.ts';
import { map_values } from './map_values.ts';

const contents = new WeakMap<object, object>();

/** Which style shows, and where the scripts are scrolled to, changes by looking at the project. */
function without_view<R extends ActorRecord | SceneRecord>(record: R) {
  const { current_style_id, workspace_offset, ...content } = record;
  // The same for the same record, so that what has not changed can be told by a glance.
  const known = contents.get(record) ?? content;
  contents.set(record, known);
  return known;
}

/**
 * What counts as a change worth saving; nothing while no project is open.
 * The lists of messages don't count: every run tidies them.
 * It shares its parts with the document and is only compared.
 */
export function build_save_snapshot() {
  const doc = project_doc_adapter.getDoc();
  if (!doc) return undefined;
  const { theatre, size, variables, variable_order, audio, audio_order, toolbox, hidden_toolbox } = doc;
  return {
    project_name: app_store.get_state().project_state.work_name,
    size,
    theatre: {
      scenes_order: theatre.scenes_order,
      scenes: map_values(theatre.scenes, without_view),
      actors: map_values(theatre.actors, without_view),
      styles: theatre.styles,
      // The document does not hold them, and a repainted one changes nothing there.
      images: map_values(theatre.styles, ({ id }) => get_style_url(id)?.revision),
      videos: theatre.videos,
      groups: theatre.groups,
      timer: get_shown_timer(theatre.timer),
    },
    variables,
    variable_order,
    audio,
    audio_order,
    toolbox,
    hidden_toolbox,
    matrix: saved_part('matrix'),
    models: saved_part('models'),
    cloud_variables: doc.cloud_variables,
    midimusic: saved_part('midimusic'),
    midi_order: saved_part('midi_order'),
    ai_lab: saved_part('ai_lab'),
  };
}
