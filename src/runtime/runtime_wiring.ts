import { connect_editor_parts } from '#document/editor_parts.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { ensure_timer_widget } from '#stage/panel/timer_widget_sync.ts';
import {
  clear_last_compile_result,
  compile_all_workspaces,
  order_compile_result_by_scene,
} from './compile/compile_driver.ts';
import { debug_block_stack, end_debug, init_run_control, is_at_work } from './control/run_control.ts';
import { block_errors } from './errors/block_errors.ts';
import { register_default_functions } from './functions/register_default_functions.ts';
import { get_vorn } from './vorn_instance.ts';

/** Lets the editor run programs. Once for the page. */
export function runtime_wiring() {
  const vorn = get_vorn();
  const manager = vorn.get_runtime_manager();
  const stage = get_stage_facade();
  register_default_functions({
    vorn,
    stage: stage.core,
    timer: stage.timer,
    get_mouse_data: () => ({ x: stage.get_mouse_x(), y: stage.get_mouse_y() }),
  });
  console.log('%cWelcome to Velmora default-function - v0.5.11', 'color: #19CAAD;');
  init_run_control();
  project_hooks.add({
    runtime: {
      close() {
        block_errors.hide_block_error();
        clear_last_compile_result();
        // A copy of the work has cloud lists of the same ids, and shows what the last run had in them.
        manager.clear();
      },
    },
  });
  connect_editor_parts({
    runtime: {
      is_running: () => vorn.get_runtime_data().is_running(),
      lists_get: (...list) => manager.lists_get(...list),
    },
    run_control: { end_debug, debug_block_stack, is_at_work },
    compile_driver: {
      compile_all_workspaces(flag) {
        const result = compile_all_workspaces(flag);
        if (!result) throw new Error('The scripts had to be repaired first.');
        return result;
      },
      order_compile_result_by_scene,
      util: vorn.get_util(),
    },
    block_errors,
    show_stage_timer: ensure_timer_widget,
  });
}
