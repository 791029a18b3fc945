import { APPLICATION_VERSION, WORK_TYPE } from '#app/config/application.ts';
import { app_store } from '#app/store/app_store.ts';
import type { CompiledBlock, CompiledEntity } from '#vorn';
import { broadcast_manager } from '../broadcasts/broadcast_manager.ts';
import { editor_parts } from '../editor_parts.ts';
import { get_scene_actor_ids } from '../entities/scene_actors.ts';
import { open_document } from '../open_document.ts';
import { get_current_tpx_version } from '../project_info.ts';
import { saved_part } from '../saved_parts.ts';
import { map_values } from './map_values.ts';
import { remove_orphan_entities } from './orphans.ts';
import { project_things } from './project_things.ts';
import type { CompiledDocument } from './saved_forms.ts';

/** The open project compiled for publishing. Throws when a script cannot be compiled. */
export function generate_tpxc(): CompiledDocument {
  editor_parts.workspace_panel.save_blocks();
  const doc = open_document();
  const { project_state, theatre_state, userinfo_state } = app_store.get_state();
  const kept = remove_orphan_entities(doc);
  const { scenes, actors, groups, styles } = kept;
  const published: CompiledDocument = structuredClone({
    version: get_current_tpx_version(),
    application_version: APPLICATION_VERSION,
    work_type: WORK_TYPE,
    size: { width: doc.size.width, height: doc.size.height },
    type: doc.type,
    project_name: project_state.work_name,
    theatre: {
      current_entity: theatre_state.current_entity,
      current_scene: theatre_state.current_scene,
      scenes_order: doc.theatre.scenes_order,
      scenes: map_values(scenes, ({ block_data_json, ...scene }) => ({
        ...scene,
        actors: get_scene_actor_ids(scene.id, { scenes, groups }).reverse(),
      })),
      actors: map_values(actors, ({ block_data_json, ...actor }) => actor),
      videos: doc.theatre.videos,
      styles,
      style_collections: {},
      groups,
      timer: doc.theatre.timer ?? {},
    },
    ...project_things(kept),
    toolbox: doc.toolbox,
    hardware_type: doc.hardware_type,
    is_partial: false,
    compile_result: [],
    ai_lab: saved_part('ai_lab'),
    broadcasts: broadcast_manager.get_save_data(),
    preview: project_state.preview,
    author_nickname: userinfo_state.nickname,
  });
  // Copies already, and a long script is nested deeper than the page can copy.
  published.compile_result = compiled_entities();
  return published;
}

function compiled_entities(): CompiledEntity[] {
  const driver = editor_parts.compile_driver;
  const { block, misc } = driver.util;
  const entities = driver
    .order_compile_result_by_scene(driver.compile_all_workspaces(false))
    .map(misc.ce_without_cyclical_references);
  for (const { compiled_block_map, procedures } of entities) {
    for (const tree of [...Object.values(compiled_block_map), ...Object.values(procedures)]) {
      block.ast_for_each(tree, number_as_text);
    }
  }
  return entities;
}

/** Players of published works read a number's value as text. */
function number_as_text({ params }: CompiledBlock) {
  if (typeof params.NUM === 'number') params.NUM = String(params.NUM);
}
