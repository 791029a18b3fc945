import { face_detect_sagas } from '#ai/face_detect_sagas.ts';
import { stage_reload_saga } from '#app/flows/stage_reload_saga.ts';
import { toolbox_visibility_saga } from '#app/flows/toolbox_visibility_saga.ts';
import { backpack_sagas } from '#assets/backpack/backpack_sagas.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import { loader_sagas } from '#editor/frame/loader_sagas.ts';
import { plyk_sagas } from '#editor/frame/plyk_sagas.ts';
import { project_fetch_sagas } from '#files/load/project_fetch_sagas.ts';
import { project_load_sagas } from '#files/load/project_load_sagas.ts';
import { tpxp_load_sagas } from '#files/packages/tpxp_load_sagas.ts';
import { save_sagas } from '#files/save/save_sagas.ts';
import { device_widget_sagas } from '#hardware/device_widget_sagas.ts';
import { hardware_sagas } from '#hardware/hardware_sagas.ts';
import { teach_plan_sagas } from '#learning/teach_plan_sagas.ts';
import { cloud_manager_sagas } from '#realtime/cloud_manager_sagas.ts';
import { theatre_sagas } from '#stage/theatre_sagas.ts';

/** The flows that wait for actions as long as the page lives, in the order in which they start. */
export const background_flows = [
  teach_plan_sagas,
  theatre_sagas,
  toolbox_visibility_saga,
  cloud_manager_sagas,
  face_detect_sagas,
  backpack_sagas,
  hardware_sagas,
  entity_sagas,
  project_fetch_sagas,
  project_load_sagas,
  tpxp_load_sagas,
  save_sagas,
  loader_sagas,
  plyk_sagas,
  stage_reload_saga,
  device_widget_sagas,
];
