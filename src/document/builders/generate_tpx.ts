import { APPLICATION_VERSION, WORK_TYPE } from '#app/config/work_type.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { broadcast_manager } from '../broadcasts/broadcast_manager.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { ProjectDocument } from '../project_document.ts';
import { get_current_tpx_version, get_work_source } from '../project_info.ts';
import { saved_part } from '../saved_parts.ts';
import { entity_of_now } from './entity_of_now.ts';
import { map_values } from './map_values.ts';
import { remove_orphan_entities } from './orphans.ts';

/** The open project as it is saved; pictures and sounds are put in by whoever saves it. */
export function generate_tpx(copy = false): ProjectDocument {
  editor_parts.workspace_panel?.save_blocks();
  const doc = open_document();
  const { work_name, work_id, base_sample_project_id } = app_store.get_state().project_state;
  const { work_source_label, parent_id } = get_work_source();
  const { scenes, actors, groups, styles, variables, variable_order } = remove_orphan_entities(doc);
  return structuredClone({
    hidden_toolbox: saved_part('hidden_toolbox'),
    work_source_label,
    velmora_value: parent_id ?? work_id,
    sample_id: base_sample_project_id,
    version: get_current_tpx_version(),
    application_version: APPLICATION_VERSION,
    work_type: WORK_TYPE,
    size: doc.size,
    type: doc.type,
    project_name: copy ? `${work_name}-${get_intl().formatMessage({ id: 'project/copy' })}` : work_name,
    theatre: {
      scenes_order: doc.theatre.scenes_order,
      scenes: map_values(scenes, entity_of_now),
      actors: map_values(actors, entity_of_now),
      videos: doc.theatre.videos,
      styles,
      groups,
      timer: doc.theatre.timer ?? {},
    },
    variables,
    variable_order,
    cloud_variables: saved_part('cloud_variables'),
    audio: saved_part('audio'),
    audio_order: saved_part('audio_order'),
    midimusic: saved_part('midimusic'),
    midi_order: saved_part('midi_order'),
    matrix: saved_part('matrix'),
    models: saved_part('models'),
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
}
