import { app_store } from '#app/store/app_store.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { load_styles_into_stage } from '#document/entities/load_styles.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { action_add_tpx_entity, action_select_entity } from '#document/theatre/entity_actions.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { install_features } from '#start/features.ts';

/** Opens the project that the editor starts with, and lets the hand select its actors. */
export async function open_template() {
  install_features();
  const tpx = get_new_project_tpx();
  project_doc_adapter.createDocFromTPX(tpx);
  const { theatre } = tpx;
  const [current_scene = ''] = theatre.scenes_order;
  app_store.dispatch(action_add_tpx_entity({ ...theatre, current_scene, current_entity: current_scene }));
  connect_editor_parts({
    select_entity_by_id: (current_entity) => app_store.dispatch(action_select_entity({ current_entity })),
  });
  await load_styles_into_stage(theatre.styles);
  get_stage_facade().load_stage_from_state();
}
