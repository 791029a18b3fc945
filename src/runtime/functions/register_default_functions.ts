import type { FunctionParts, FunctionTable } from './function_parts.ts';
import { looks_functions } from './looks.ts';
import { motion_functions } from './motion.ts';

/** Each makes the functions of one group of blocks. */
const groups: ((parts: FunctionParts) => FunctionTable)[] = [motion_functions, looks_functions];

/** Teaches the runtime what every block does, once for the page. */
export function register_default_functions(parts: FunctionParts) {
  const registry = parts.vorn.get_registry();
  for (const make_functions of groups) {
    for (const [id, domain_function] of Object.entries(make_functions(parts))) {
      registry.register({ namespace: '', id, domain_function });
    }
  }
  registry.register_action_type({ namespace: '', id: 'scene_on_change' });
}
