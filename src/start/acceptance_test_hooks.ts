import { is_debug_on } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';

declare global {
  interface Window {
    /** Set by a harness that runs projects as tests. */
    in_acceptance_test?: boolean;
  }
}

export const in_acceptance_test = () => window.in_acceptance_test === true;

/** Lets a harness see whether a project has loaded, and whether its program is done: its variable DONE is 1 then. */
export function init_acceptance_test_hooks() {
  if (!is_debug_on()) return;
  const vorn = get_vorn();
  let is_idle_seen = false;
  let result = { success: false };
  vorn.get_event_bus().runtime_manager.idle.immediate.sub(() => {
    is_idle_seen = true;
  });
  Object.assign(window, {
    acceptance_test_check_done() {
      const variables = Object.values(project_doc_adapter.getDoc()?.variables ?? {});
      const done = variables.find(({ name }) => name === 'DONE');
      if (!done) return is_idle_seen;
      const is_done = vorn.get_runtime_manager().get_global_variable(done.id) === 1;
      if (is_done) result = { success: true };
      return is_done;
    },
    acceptance_test_get_result: () => result,
    acceptance_test_reset() {
      is_idle_seen = false;
      result = { success: false };
    },
    check_load_is_done: () => !app_store.get_state().loader_state.is_show,
  });
}
