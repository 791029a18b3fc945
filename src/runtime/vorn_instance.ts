import { new_vorn, type Vorn } from '#vorn';

let vorn: Vorn | undefined;

/** The one runtime of the page. Its settings and registrations serve every run. */
export function get_vorn(): Vorn {
  vorn ??= create_vorn();
  return vorn;
}

function create_vorn(): Vorn {
  const error = (...details: unknown[]) => console.error(...details);
  const log = (...details: unknown[]) => console.log(...details);
  const created = new_vorn({
    version: 1,
    logger: { fatal: error, error, warn: log, info: log, debug: log, trace: log },
    compiler_requirements: { dom_parser: new DOMParser() },
    configuration: {
      legacy: { lists_get_value_allow_return_undefined: false },
      opti_compiler: { pretty_print: false },
      max_warp_iterations_per_interpreter_step: 10000,
      warp_interpreter_millisecond_time_limit: 100,
      per_entity_clone_limit: 512,
    },
  });
  const events = created.get_event_bus();
  events.error.all.immediate.sub((report) => console.error(report));
  events.warning.all.immediate.sub((warning) => console.warn(warning));
  created.basic_blocks().load_linters();
  created.basic_blocks().load_domain_functions();
  return created;
}

/** An older program may have changed how lists answer; every run starts the same. */
export function reset_runtime_legacy_config() {
  get_vorn().set_config({ legacy: { lists_get_value_allow_return_undefined: false } });
}

/** From the next start on, a single stack runs by itself, whatever hat it has. */
export const enable_user_debug_mode = () => get_vorn().set_config({ user_debug_mode: true });
export const disable_user_debug_mode = () => get_vorn().set_config({ user_debug_mode: false });
