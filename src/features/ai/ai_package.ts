/** What the AI categories need once one of them is switched on. */
import { app_store } from '#app/store/app_store.ts';
import { script_receivers } from '#blocks/engine/arrivals/receive_scripts.ts';
import { add_entries } from '#blocks/engine/fields/add_entries.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { provide_saved_parts } from '#document/saved_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { is_running, show_tavlon_error } from '#runtime/control/run_control.ts';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import type { CompiledEntity } from '#vorn';
import { action_ai_lab_close } from './ai_lab_state.ts';
import { action_clear_diagrams, action_clear_model_panel } from './ai_state.ts';
import { auto_controller, auto_player_functions } from './auto_player/auto_player_functions.ts';
import { classifier_functions, classify_controller } from './classifier/classifier_functions.ts';
import { matrix_manager } from './classifier/matrix_manager.ts';
import { shared_matrices } from './classifier/shared_matrices.ts';
import { register_lab_flyout } from './lab_models/lab_flyout.ts';
import { lab_functions } from './lab_models/lab_functions.ts';
import { follow_models_on_undo, receive_model_blocks } from './lab_models/model_blocks.ts';
import { get_saved_ai_models, set_ai_lab } from './lab_models/model_registry.ts';
import { ml_model_manager } from './models/ml_model_manager.ts';
import { show_create_new_model_dialog } from './models/new_model_dialog.ts';
import { shared_models } from './models/shared_models.ts';

export { AiPanelComponent } from './classifier/matrix_panel.tsx';
export { AiLabPanelComponent } from './lab_models/lab_panel.tsx';
export { ask_to_clear_ai_lab } from './lab_models/model_commands.ts';

/** Whichever categories are on: what the project holds is saved with it again. */
function take_over(tpx: Partial<ProjectDocument>) {
  // The matrices and models are handed over first; what set_ai_lab returns goes back to the caller
  // of the hook.
  shared_matrices.take_over(tpx);
  shared_models.take_over(tpx);
  return set_ai_lab(tpx.ai_lab ?? {});
}

/**
 * Lab, panel and diagrams live in the app's store, not in the project, so they have to be cleared
 * by hand or they would still show in the next project.
 */
function leave_project() {
  classify_controller.reset();
  app_store.dispatch(action_ai_lab_close());
  app_store.dispatch(action_clear_model_panel());
  app_store.dispatch(action_clear_diagrams());
}

/** Scenes cannot play, so the auto player's hat is marked when it is tried in one. */
function mark_ai_hat_in_scene(compiled: CompiledEntity[]) {
  // One string serves twice: it is the type of the block that is looked for and the type of the
  // error that is shown.
  const error_type = 'auto_player_on_ai_ready';
  for (const { id: entity_id, compiled_block_map } of compiled) {
    const hat = Object.values(compiled_block_map).find(({ type }) => type === error_type);
    // The keys of scenes are entity ids, so this tells a scene from an actor. One error per scene
    // is enough, as find stops at the first hat.
    if (hat && entity_id in open_document().theatre.scenes)
      show_tavlon_error({ entity_id, block_id: hat.id, error_type });
  }
}

/**
 * Runs at the start of each play, restarts included. That loses no learning: auto_controller.reset
 * keeps the loaded model while is_auto_restart is set.
 */
function start_run({ is_debug, compiled }: { is_debug: boolean; compiled: CompiledEntity[] }) {
  auto_controller.reset();
  classify_controller.reset();
  app_store.dispatch(action_clear_diagrams());
  // Past this point the panel's progress is dropped, which also turns quick mode off. When
  // is_debug is false, both stay as they are.
  if (!is_debug) return;
  app_store.dispatch(action_clear_model_panel());
  mark_ai_hat_in_scene(compiled);
}

/** Between two generations the program is over, but the editor still counts it as running. */
function end_run() {
  const is_restart = is_running();
  // On a restart the controller drops the finished play and its timer but leaves is_auto_restart
  // alone. On a real stop it clears that flag, so the next start loads the model afresh.
  auto_controller.end_run({ is_restart });
  if (!is_restart) shared_models.share();
}

/**
 * Connects the package to the project, the runtime and the workspace. It adds entries and
 * listeners to shared registries, and start calls it right after the import.
 */
export function init_ai_module() {
  project_doc_adapter.registerEffects(shared_models.effects, 'models');
  project_doc_adapter.registerEffects(shared_matrices.effects, 'matrix');
  project_hooks.add({ ai: { open: take_over, close: leave_project } });
  provide_saved_parts('ai', {
    // The arrow functions call get_saved on its manager, which keeps its this, and read the state
    // at the moment of saving.
    matrix: () => matrix_manager.get_saved(),
    models: () => ml_model_manager.get_saved(),
    ai_lab: get_saved_ai_models,
  });
  run_hooks.add({ ai: { start: start_run, stop: end_run } });
  // The lab's table is a constant wrapped in a function. The other two are functions that build
  // their table from the parts they are given.
  function_groups.add({
    ai_lab: () => lab_functions,
    auto_player: auto_player_functions,
    classifier: classifier_functions,
  });
  script_receivers.add({ ai_lab: receive_model_blocks });
  add_entries.add({ model: show_create_new_model_dialog });
  workspace_panel.on_inject(register_lab_flyout);
  workspace_panel.on_inject(follow_models_on_undo);
}
