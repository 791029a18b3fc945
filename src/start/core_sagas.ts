import { toolbox_visibility_saga } from '#blocks/toolbox/toolbox_visibility_saga.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import { loader_sagas } from '#editor/frame/loader_sagas.ts';
import { stage_reload_saga } from '#editor/frame/stage_reload_saga.ts';
import { project_load_sagas } from '#files/load/project_load_sagas.ts';
import { theatre_sagas } from '#stage/theatre_sagas.ts';

/** The core's sagas, in the order in which they start. A feature runs its own when it is installed. */
export const core_sagas = [
  theatre_sagas,
  toolbox_visibility_saga,
  entity_sagas,
  project_load_sagas,
  loader_sagas,
  stage_reload_saga,
];
