import { toolbox_visibility_saga } from '#blocks/toolbox/toolbox_visibility_saga.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import { stage_reload_saga } from '#editor/frame/stage_reload_saga.ts';
import { loader_sagas } from '#files/load/loader_sagas.ts';
import { project_load_sagas } from '#files/load/project_load_sagas.ts';
import { theatre_sagas } from '#stage/theatre_sagas.ts';

/**
 * Lets the core answer the store's actions. A feature sees to its own when it is installed. What is named a saga is a
 * plain function that registers listeners with `on_action`.
 */
export function root_saga() {
  theatre_sagas();
  toolbox_visibility_saga();
  entity_sagas();
  project_load_sagas();
  loader_sagas();
  stage_reload_saga();
}
