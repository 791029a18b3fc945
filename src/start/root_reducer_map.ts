import { coll_guide_state } from '#app/store/coll_guide_state.ts';
import { common_state } from '#app/store/common_state.ts';
import { dialog_state } from '#app/store/dialog_state.ts';
import { header_state } from '#app/store/header_state.ts';
import { loader_state } from '#app/store/loader_state.ts';
import { toast_state } from '#app/store/toast_state.ts';
import { controller_state } from '#blocks/engine/fields/controller_state.ts';
import { widget_state } from '#blocks/engine/fields/widget_state.ts';
import { redo_state } from '#blocks/engine/redo_state.ts';
import { workspace_ui_state } from '#blocks/engine/workspace/workspace_ui_state.ts';
import { current_toolbox_state } from '#blocks/toolbox/current_toolbox_state.ts';
import { toolbox_menu_state } from '#blocks/toolbox/toolbox_menu_state.ts';
import { toolbox_state } from '#blocks/toolbox/toolbox_state.ts';
import { project_state } from '#document/project_state.ts';
import { theatre_state } from '#document/theatre/theatre_state.ts';
import { variable_order_state } from '#document/theatre/variable_order_state.ts';
import { variable_state } from '#document/theatre/variable_state.ts';
import { debugger_state } from '#editor/debugger/debugger_state.ts';
import { shadow_state } from '#editor/frame/shadow_state.ts';
import { ai_lab_state } from '#features/ai/ai_lab_state.ts';
import { ai_state } from '#features/ai/ai_state.ts';
import { backpack_state } from '#features/backpack/backpack_state.ts';
import { camera_state } from '#features/camera/camera_state.ts';
import { face_detect_state } from '#features/camera/face_detect_state.ts';
import { restore_history_list_state } from '#features/cloud/restore_history_list_state.ts';
import { userinfo_state } from '#features/cloud/userinfo_state.ts';
import { cloud_variable_state } from '#features/cloud_variables/cloud_variable_state.ts';
import { cloud_manager_state } from '#features/cloud_variables/manager/cloud_manager_state.ts';
import { code_panel_state } from '#features/code_view/code_panel_state.ts';
import { device_widget_state } from '#features/device_widgets/device_widget_state.ts';
import { hardware_state } from '#features/hardware/hardware_state.ts';
import { video_player_state } from '#features/learning/player/video_player_state.ts';
import { tutorial_state } from '#features/learning/tutorial_state.ts';
import { material_dialog_state } from '#features/materials/material_dialog_state.ts';
import { midi_state } from '#features/midi/midi_state.ts';
import { midi_state_old } from '#features/midi/midi_state_old.ts';
import { painter_state } from '#features/painter/painter_state.ts';
import { coll_ui_conflict_state } from '#features/presence/coll_ui_conflict_state.ts';
import { ot_user_tooltip_state } from '#features/presence/ot_user_tooltip_state.ts';
import { festival_state } from '#features/promotions/festival_state.ts';
import { workspace_lock_state } from '#features/realtime/workspace_lock_state.ts';
import { audio_order_state } from '#features/sounds/audio_order_state.ts';
import { audio_state } from '#features/sounds/audio_state.ts';
import { manage_toolbox_blocks_states } from '#features/teaching_modes/manage_toolbox_blocks_states.ts';
import { switch_mode_dialog_states } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { open_v3_dialog_state } from '#files/dialogs/open_v3_dialog_state.ts';
import { restore_history_open_v3_dialog_state } from '#files/dialogs/restore_history_open_v3_dialog_state.ts';
import { load_progress_state } from '#files/load/load_progress_state.ts';
import { save_state } from '#files/save/save_state.ts';
import { run_state } from '#runtime/control/run_state.ts';
import { error_state } from '#runtime/errors/error_state.ts';
import { context_menu_state } from '#ui_kit/menus/context_menu_state.ts';
import { snackbar_state } from '#ui_kit/notices/snackbar_state.ts';
import { palette_state } from '#ui_kit/palette/palette_state.ts';

/** Every slice of the store, in the order in which they are shown to tools. */
export const root_reducer_map = () => ({
  common_state,
  dialog_state,
  project_state,
  theatre_state,
  palette_state,
  variable_state,
  variable_order_state,
  material_dialog_state,
  run_state,
  redo_state,
  painter_state,
  context_menu_state,
  error_state,
  shadow_state,
  userinfo_state,
  code_panel_state,
  ai_state,
  toolbox_state,
  current_toolbox_state,
  cloud_variable_state,
  cloud_manager_state,
  tutorial_state,
  video_player_state,
  face_detect_state,
  camera_state,
  backpack_state,
  controller_state,
  hardware_state,
  audio_state,
  audio_order_state,
  midi_state,
  midi_state_old,
  toolbox_menu_state,
  snackbar_state,
  toast_state,
  ai_lab_state,
  save_state,
  load_progress_state,
  loader_state,
  widget_state,
  open_v3_dialog_state,
  header_state,
  festival_state,
  coll_ui_conflict_state,
  ot_user_tooltip_state,
  coll_guide_state,
  workspace_ui_state,
  workspace_lock_state,
  restore_history_list_state,
  restore_history_open_v3_dialog_state,
  switch_mode_dialog_states,
  manage_toolbox_blocks_states,
  device_widget_state,
  debugger_state,
});
