import { create_registry } from '#app/registry.ts';
import type { StageTimer } from '#stage/facade/stage_timer.ts';
import type { TavlonStage } from '#stage/tavlon_stage.ts';
import type { DomainFunction, Vorn } from '#vorn';
import { CloneOrderManager } from './clones/clone_order_manager.ts';
import { clone_domain_functions } from './clones/clones.ts';
import { RuntimeCommandQueue } from './command_queue.ts';
import { device_domain_functions } from './device.ts';
import { bubble_domain_functions } from './dialogs/bubbles.ts';
import { choice_domain_functions } from './dialogs/choices.ts';
import { dialog_domain_functions } from './dialogs/dialogs.ts';
import { function_groups } from './function_groups.ts';
import type { FunctionParts, FunctionTable } from './function_parts.ts';
import { register_action_specs } from './input/action_specs.ts';
import { StageInput } from './input/stage_input.ts';
import { layer_domain_functions } from './layers.ts';
import { effect_domain_functions } from './looks/effects.ts';
import { size_domain_functions } from './looks/sizes.ts';
import { style_domain_functions } from './looks/styles.ts';
import { visibility_domain_functions } from './looks/visibility.ts';
import { motion_domain_functions } from './motion/motion.ts';
import { pen_domain_functions } from './pen.ts';
import { create_run_guard, on_run_end } from './run_end.ts';
import { scene_domain_functions } from './scenes.ts';
import { sensing_domain_functions } from './sensing/sensing.ts';
import { timer_domain_functions } from './sensing/timer.ts';
import { touching_domain_functions } from './sensing/touching.ts';
import { broadcast_domain_functions } from './values/broadcasts.ts';
import { list_domain_functions } from './values/lists.ts';
import { operator_domain_functions } from './values/operators.ts';
import { variable_domain_functions } from './values/variables.ts';

/** Each makes the functions of one group of blocks. No block is in two of them. */
const groups: ((parts: FunctionParts) => FunctionTable)[] = [
  list_domain_functions,
  variable_domain_functions,
  broadcast_domain_functions,
  operator_domain_functions,
  device_domain_functions,
  motion_domain_functions,
  style_domain_functions,
  visibility_domain_functions,
  size_domain_functions,
  effect_domain_functions,
  layer_domain_functions,
  pen_domain_functions,
  bubble_domain_functions,
  dialog_domain_functions,
  choice_domain_functions,
  clone_domain_functions,
  scene_domain_functions,
  sensing_domain_functions,
  timer_domain_functions,
  touching_domain_functions,
];

type DefaultFunctionContext = {
  vorn: Vorn;
  stage: TavlonStage;
  timer: StageTimer;
  get_mouse_data: FunctionParts['get_mouse_data'];
};

/** Teaches the runtime what every block does and what scripts can hear. Once for the page. */
export function register_default_functions({ vorn, stage, timer, get_mouse_data }: DefaultFunctionContext) {
  const events = vorn.get_event_bus();
  const input = new StageInput(stage, vorn);
  const clones = new CloneOrderManager(stage);
  const dialog_command_queue = new RuntimeCommandQueue(events);
  const scanner_command_queue = new RuntimeCommandQueue(events);
  const in_this_run = create_run_guard(events);
  const parts = {
    vorn,
    stage,
    timer,
    input,
    clones,
    dialog_command_queue,
    scanner_command_queue,
    get_mouse_data,
    in_this_run,
  };
  const registry = vorn.get_registry();
  const block_functions = create_registry<DomainFunction>('block function');
  block_functions.each((id, domain_function) => registry.register({ namespace: '', id, domain_function }));
  const register = (make_functions: (typeof groups)[number]) => block_functions.add(make_functions(parts));
  groups.forEach(register);
  function_groups.each((_feature, group) => register(group));
  register_action_specs(vorn, stage, input);
  on_run_end(events, () => hide_all_dialog(stage));
}

/** Nobody waits for an answer any more. */
function hide_all_dialog(stage: TavlonStage) {
  stage.components.get_stage_dialog().hide();
  stage.components.get_selection_dialog().hide();
  stage.components.get_fenn_loader().hide();
  stage.render();
}
