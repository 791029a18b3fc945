/** Starts and stops programs: the whole project, or the one stack of blocks that was clicked. */

import { app_events } from '#app/events/app_events.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { procedures_used_by } from '#blocks/engine/procedures/procedures_used_by.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_select_error_entity } from '#document/theatre/entity_actions.ts';
import { Plyk } from '#plyk';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { hide_ask_wrap } from '#stage/panel/question_state.ts';
import { sync_timer_widget } from '#stage/panel/timer_widget_sync.ts';
import type { CompiledEntity, LoadResult, VornError, VornErrorReport } from '#vorn';
import { compile_all_workspaces, order_compile_result_by_scene } from '../compile/compile_driver.ts';
import { block_errors } from '../errors/block_errors.ts';
import {
  disable_user_debug_mode,
  enable_user_debug_mode,
  get_vorn,
  reset_runtime_legacy_config,
} from '../vorn_instance.ts';
import { get_debugged_stack, mark_debugged_stack, unmark_debugged_stack } from './debugged_stack.ts';
import { failing_place } from './failing_place.ts';
import { find_mistake } from './find_mistake.ts';
import { create_frame_loop } from './frame_loop.ts';
import { run_hooks } from './run_hooks.ts';
import { build_run_lookups, get_screens_order } from './run_lookups.ts';
import { action_set_run_state, action_set_stack_over, RunType } from './run_state.ts';
import { select_scene_entity } from './select_scene_entity.ts';
import { build_variable_specs } from './variable_specs.ts';

const manager = () => get_vorn().get_runtime_manager();
const frames = create_frame_loop(() => {
  if (!get_stage_facade().is_starting()) manager().update();
});

/** A program that has ordered its own restart is over, but goes on showing as running. */
let phase: 'at rest' | 'starting' | 'running' | 'restarting' = 'at rest';
let start_scene = '';
let restart_timer: ReturnType<typeof setTimeout> | undefined;

/** Also between the end of a run and the restart that its program has ordered. */
export const is_running = () => app_store.get_state().run_state.run_state !== RunType.stop;

/** Whether scripts run, too: a stack that was clicked goes on showing what it has done. */
export const is_at_work = () => is_running() && !app_store.get_state().run_state.is_stack_over;

// The whole project

/**
 * Runs the whole project from its first scene, or from the one shown if the user wants that. Without `set_run_state`
 * the editor goes on showing the state that it shows.
 */
export function start_work(set_run_state = true) {
  if (start(() => start_project(set_run_state))) app_events.emit('start_work');
}

/** What cannot start leaves the editor at rest. A program may be over when this returns: it ends itself or fails. */
function start(begin: () => boolean): boolean {
  if (phase === 'starting') return false;
  phase = 'starting';
  try {
    if (begin()) return true;
  } catch (error) {
    console.error(error);
    report_runtime_log('START_WORK_ERROR', error, 'ERROR');
  }
  request_stop();
  return false;
}

function start_project(set_run_state: boolean): boolean {
  reset_runtime_legacy_config();
  block_errors.hide_block_error();
  come_to_rest(set_run_state);
  disable_user_debug_mode();
  if (!load_program()) return false;
  const stage = get_stage_facade();
  const { run_state, theatre_state } = app_store.get_state();
  const [first_scene = ''] = get_screens_order();
  start_scene = run_state.is_start_from_current_scene ? theatre_state.current_scene : first_scene;
  if (set_run_state) app_store.dispatch(action_set_run_state(RunType.global));
  stage.run();
  manager().run();
  broadcast_manager.remove_unused_broadcasts();
  return true;
}

/** Compiles and loads the project, or only those blocks of it. Shows a mistake that keeps it from running. */
function load_program(only_block_ids?: Record<string, true>): boolean {
  const doc = project_doc_adapter.getDoc();
  if (!doc) return false;
  manager().clear();
  const added_specs = [...run_hooks.entries.values()].flatMap((hooks) => hooks.variables?.() ?? []);
  manager().set_variable_specs([...build_variable_specs(doc), ...added_specs]);
  const result = compile_all_workspaces(false, only_block_ids);
  if (!result) return false;
  if (only_block_ids) {
    for (const id of Object.keys({ ...doc.theatre.actors, ...doc.theatre.scenes })) manager().set_entity_known(id);
    // Older files don't say of a block that hangs on none whether it reports a value.
    for (const top of result.flatMap(({ compiled_block_map }) => Object.values(compiled_block_map)))
      if (Plyk.mainWorkspace?.get_block_by_id(top.id)?.output_connection) top.is_output = true;
  }
  const mistake = find_mistake(get_vorn(), result);
  if (mistake) {
    show_compile_error(mistake);
    return false;
  }
  if (!load_compiled(only_block_ids ? result : order_compile_result_by_scene(result))) return false;
  for (const { id, value } of added_specs) get_stage_facade().set_variable_value(id, value);
  sync_timer_widget(true);
  build_run_lookups(doc);
  for (const hooks of run_hooks.entries.values())
    hooks.start?.({ is_debug: Boolean(only_block_ids), compiled: result });
  return true;
}

function load_compiled(entities: CompiledEntity[]): boolean {
  const results: LoadResult[] = [...manager().load(entities), ...manager().create_singleton_entity_instances()];
  return results.every(({ ok }) => ok);
}

// Stopping

/** Ends the program, also in the middle of a frame. The callback runs when the editor has come to rest. */
export function request_stop(on_stopped?: () => void) {
  if (phase !== 'at rest') {
    const has_run = phase !== 'starting';
    phase = 'at rest';
    come_to_rest();
    if (has_run) sync_timer_widget(false);
    for (const hooks of run_hooks.entries.values()) hooks.end?.();
  }
  on_stopped?.();
}

export function stop_if_running() {
  if (!is_running()) return;
  request_stop();
  end_debug();
}

/** Runs the callback when no program runs any more: at once if there is none. */
export function stop_then(on_stopped: () => void) {
  end_debug();
  request_stop(on_stopped);
}

/** The editor as it is while no program runs; the stage shows the project again. */
function come_to_rest(set_run_state = true) {
  clearTimeout(restart_timer);
  frames.stop();
  unmark_debugged_stack();
  if (set_run_state) app_store.dispatch(action_set_run_state(RunType.stop));
  const stage = get_stage_facade();
  stage.pause();
  manager().stop();
  hide_ask_wrap();
  for (const hooks of run_hooks.entries.values()) hooks.stop?.();
  stage.load_stage_from_state();
  const scene_id = stage.get_current_scene_id();
  if (scene_id !== undefined) select_scene_entity(scene_id);
}

// One stack

/** Runs the stack of a block by itself. The stack that runs already stops. */
export function debug_block_stack(block_id: string) {
  const root = Plyk.mainWorkspace?.get_block_by_id(block_id)?.get_root_block();
  if (!root) throw new Error('Trying to start debugging in a invalid block');
  const was_running = root.id === get_debugged_stack();
  end_debug();
  if (was_running) return;
  start(() => {
    come_to_rest();
    enable_user_debug_mode();
    const needed = [root.id, ...procedures_used_by(root.id)];
    if (!load_program(Object.fromEntries(needed.map((id) => [id, true])))) return false;
    mark_debugged_stack(root);
    app_store.dispatch(action_set_run_state(RunType.blocks));
    get_stage_facade().run();
    manager().run();
    return true;
  });
}

export function end_debug() {
  if (get_debugged_stack() === undefined) return;
  block_errors.hide_block_error();
  request_stop();
}

// What the runtime tells

function on_runtime_start() {
  if (get_debugged_stack() === undefined) enter_start_scene();
  phase = 'running';
  frames.start();
}

function enter_start_scene() {
  manager().change_running_group(start_scene);
  const { is_start_from_current_scene } = app_store.get_state().run_state;
  if (is_start_from_current_scene || start_scene === get_stage_facade().get_current_scene_id()) {
    manager().send_action({ id: 'scene_on_change', namespace: '', value: start_scene });
  } else select_scene_entity(start_scene);
  manager().send_action({ id: 'running_group_activated', namespace: '' });
}

/** Is told so in each frame. */
function on_runtime_idle() {
  if (get_debugged_stack() !== undefined && is_at_work()) app_store.dispatch(action_set_stack_over());
}

/** The program has ended by itself. Run control has no program running when it stops the runtime. */
function on_runtime_stop() {
  if (phase === 'running') request_stop();
}

/** Restarts the program, once the runtime has left the call in which it said so. */
function on_runtime_restart() {
  phase = 'restarting';
  come_to_rest(false);
  restart_timer = setTimeout(() => start_work(false));
}

function on_runtime_error(report: VornErrorReport) {
  const is_debug = app_store.get_state().run_state.run_state === RunType.blocks;
  request_stop();
  const place = failing_place(report, is_debug);
  if (place) app_store.dispatch(action_select_error_entity({ ...place, vorn_error: report }));
}

function show_compile_error(error: VornError) {
  request_stop();
  const { entity_id, block_id } = error.annotation;
  app_store.dispatch(action_select_error_entity({ error_entity: entity_id, block_id, vorn_error: { error } }));
}

/** Marks a block that the editor itself finds out of place. */
export function show_tavlon_error(error: { entity_id: string; block_id: string; error_type: string }) {
  request_stop();
  const { entity_id: error_entity, block_id } = error;
  app_store.dispatch(action_select_error_entity({ error_entity, block_id, tavlon_error: error }));
}

/** The user picks another scene while the project runs. */
export function switch_running_group(scene_id: string) {
  manager().change_running_group(scene_id);
  manager().send_action({ id: 'running_group_activated', namespace: '' });
  manager().send_action({ id: 'scene_on_change', namespace: '', value: scene_id });
}

/** Once for the page. */
export function init_run_control() {
  const vorn = get_vorn();
  const { error, runtime_manager, runtime_data } = vorn.get_event_bus();
  error.runtime.immediate.sub(on_runtime_error);
  runtime_manager.restart.immediate.sub(on_runtime_restart);
  runtime_manager.stop.immediate.sub(on_runtime_stop);
  runtime_manager.start.immediate.sub(on_runtime_start);
  runtime_manager.idle.immediate.sub(on_runtime_idle);

  const stage = get_stage_facade();
  /** Clones have no monitors of their own. */
  const of_originals = <T>(show: (values: ReadonlyMap<string, T>) => void) => {
    return (entities: ReadonlyMap<string, ReadonlyMap<string, T>>) => {
      for (const [entity_id, values] of entities) {
        if (vorn.get_runtime_data().clone_id_2_original_id(entity_id) === undefined) show(values);
      }
    };
  };
  const show_variables = (values: ReadonlyMap<string, unknown>) => stage.update_variables(values);
  const show_lists = (lists: ReadonlyMap<string, readonly unknown[]>) => stage.update_lists(lists);
  runtime_data.variable_update.merged.sub(show_variables);
  runtime_data.list_update.merged.sub(show_lists);
  runtime_data.entity_variable_update.merged.sub(of_originals(show_variables));
  runtime_data.entity_list_update.merged.sub(of_originals(show_lists));
}
