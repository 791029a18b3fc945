import { APPLICATION_VERSION, WORK_TYPE } from '#app/config/application.ts';
import { app_store } from '#app/store/app_store.ts';
import { broadcast_manager } from '../broadcasts/broadcast_manager.ts';
import { editor_parts } from '../editor_parts.ts';
import { copy_name } from '../naming/copy_name.ts';
import { open_document } from '../open_document.ts';
import type { ActorRecord, ProjectDocument, SceneRecord } from '../project_document.ts';
import { get_current_tpx_version, get_work_source } from '../project_info.ts';
import { saved_part } from '../saved_parts.ts';
import { entity_of_now } from './entity_of_now.ts';
import { map_values } from './map_values.ts';
import { remove_orphan_entities } from './orphans.ts';
import { project_things } from './project_things.ts';

function copy_entity<R extends ActorRecord | SceneRecord>(record: R) {
  const { block_data_json, ...rest } = entity_of_now(record);
  return { ...structuredClone(rest), block_data_json } as R;
}

/**
 * The open project as it is saved; images and sounds are put in by whoever saves it.
 * It is the caller's to change, but for the scripts. Copying those would stall the page, and the document never
 * changes them in place.
 */
export function generate_tpx(copy = false): ProjectDocument {
  editor_parts.workspace_panel.save_blocks();
  const doc = open_document();
  const { work_name, work_id, base_sample_project_id } = app_store.get_state().project_state;
  const { work_source_label, parent_id } = get_work_source();
  const kept = remove_orphan_entities(doc);
  const { scenes, actors, groups, styles } = kept;
  const tpx = structuredClone({
    hidden_toolbox: doc.hidden_toolbox,
    work_source_label,
    velmora_value: parent_id ?? work_id,
    sample_id: base_sample_project_id,
    version: get_current_tpx_version(),
    application_version: APPLICATION_VERSION,
    work_type: WORK_TYPE,
    size: doc.size,
    type: doc.type,
    project_name: copy ? copy_name(work_name) : work_name,
    theatre: {
      scenes_order: doc.theatre.scenes_order,
      // Filled below; here they keep their place in the file.
      scenes: {},
      actors: {},
      videos: doc.theatre.videos,
      styles,
      groups,
      timer: doc.theatre.timer ?? {},
    },
    ...project_things(kept),
    toolbox: doc.toolbox,
    toolbox_order: saved_part('toolbox_order'),
    last_toolbox_order: saved_part('last_toolbox_order'),
    hardware_type: doc.hardware_type,
    device_widget_type: saved_part('device_widget_type') ?? null,
    is_partial: false,
    ai_lab: saved_part('ai_lab'),
    broadcasts: broadcast_manager.get_save_data(),
    painter: { color: saved_part('painter').color },
  });
  const entities = { scenes: map_values(scenes, copy_entity), actors: map_values(actors, copy_entity) };
  return { ...tpx, theatre: { ...tpx.theatre, ...entities } };
}
