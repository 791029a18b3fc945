import { open_document } from '#document/open_document.ts';
import { type Functions, follow_functions, ops_of_entries } from '#plyk';
import { apply_block_ops, get_stored_scripts } from '../workspace/workspace_ot_adapter.ts';

/** Has the calls in the scripts of every scene and actor follow the functions. Gives the blocks that have changed. */
export function update_calls(functions: Functions, earlier: Functions) {
  const { scenes, actors } = open_document().theatre;
  return Object.keys({ ...scenes, ...actors }).flatMap((entity_id) => {
    const scripts = get_stored_scripts(entity_id);
    if (!scripts) return [];
    const changed = follow_functions(scripts, functions, earlier);
    apply_block_ops(ops_of_entries(changed, scripts), entity_id);
    return changed;
  });
}
