import { exact_arithmetic } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';

export function variable_domain_functions({ stage }: FunctionParts): FunctionTable {
  const monitors = stage.components.get_draggable_container();
  return {
    show_hide_variable: ({ FUNC, VAR }) => monitors.get_variable(String(VAR))?.set_visible(FUNC === 'show'),
    show_hide_list: ({ FUNC, VAR }) => monitors.get_list(String(VAR))?.set_visible(FUNC === 'show'),
    change_variable({ valname, method, n }, interpreter_id, entity_id, { runtime_manager }) {
      const id = String(valname);
      const value = runtime_manager.get_variable(id, interpreter_id, entity_id);
      if (value === undefined || typeof value === 'object') return;
      const changed = exact_arithmetic(value, n, method === 'decrease' ? 'MINUS' : 'ADD');
      runtime_manager.set_variable(id, changed, interpreter_id, entity_id);
    },

    // Of older projects.
    show_variable: ({ valname }) => monitors.get_variable(String(valname))?.set_visible(true),
    hide_variable: ({ valname }) => monitors.get_variable(String(valname))?.set_visible(false),
  };
}
