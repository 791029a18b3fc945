import type { EventSender } from './events.ts';

export type VornConfiguration = {
  block_pool_preallocation_size: number;
  opti_frame_pool_preallocation_size: number;
  opti_frame_pool_size_limit: number;
  /** Seeds the random numbers, so that every run draws the same ones. */
  deterministic?: string | number;
  legacy: { lists_get_value_allow_return_undefined: boolean };
  max_procedure_calls_per_interpreter_step: number;
  max_warp_iterations_per_interpreter_step: number;
  warp_interpreter_millisecond_time_limit: number;
  max_call_stack_size: number;
  /** `pretty_print` writes the program text of every compiled script to the log. */
  opti_compiler: { pretty_print: boolean };
  per_entity_clone_limit: number;
  entity_max_clones_per_frame: number;
  /** False leaves clones out of the variable and list updates. */
  reports_all_entities: boolean;
  should_report_current_running_block: boolean;
  /** True while a single stack runs by itself. */
  user_debug_mode: boolean;
  ignore_missing_domain_function: boolean;
};

export type PartialConfiguration = {
  [Key in keyof VornConfiguration]?: VornConfiguration[Key] extends object
    ? Partial<VornConfiguration[Key]>
    : VornConfiguration[Key];
};

const DEFAULTS: VornConfiguration = {
  block_pool_preallocation_size: 50,
  opti_frame_pool_preallocation_size: 10,
  opti_frame_pool_size_limit: 600,
  legacy: { lists_get_value_allow_return_undefined: false },
  max_procedure_calls_per_interpreter_step: 50000,
  max_warp_iterations_per_interpreter_step: 30000,
  warp_interpreter_millisecond_time_limit: 4,
  max_call_stack_size: 10000,
  opti_compiler: { pretty_print: false },
  per_entity_clone_limit: 300,
  entity_max_clones_per_frame: 300,
  reports_all_entities: true,
  should_report_current_running_block: false,
  user_debug_mode: false,
  ignore_missing_domain_function: false,
};

/** Holds the one configuration record. A setting stays until a later `set` names it again. */
export class ConfigImpl {
  private current = DEFAULTS;
  private readonly config_updated: EventSender<void>;

  constructor(config_updated: EventSender<void>) {
    this.config_updated = config_updated;
  }

  get(): VornConfiguration {
    return this.current;
  }

  set(partial: PartialConfiguration) {
    const current = this.current;
    this.current = {
      ...current,
      ...without_absent(partial),
      legacy: { ...current.legacy, ...without_absent(partial.legacy) },
      opti_compiler: { ...current.opti_compiler, ...without_absent(partial.opti_compiler) },
    };
    this.config_updated.send();
  }
}

function without_absent<T extends object>(record: T | undefined): T {
  return Object.fromEntries(Object.entries(record ?? {}).filter(([, value]) => value !== undefined)) as T;
}
