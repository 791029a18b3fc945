import { open_document } from '#document/open_document.ts';
import { CALL_TYPES } from '#plyk';
import { project_procedures } from './project_procedures.ts';

/**
 * The definitions that a block and all that hangs on it need, in the order of their first use. They may be in the
 * scripts of any scene or actor, and call one another.
 */
export function procedures_used_by(block_id: string): string[] {
  const { scenes, actors } = open_document().theatre;
  const all_scripts = Object.values({ ...scenes, ...actors }).flatMap(({ block_data_json }) => block_data_json ?? []);
  const used = new Set<string>();
  const reached = new Set([block_id]);
  // The set grows while it is walked.
  for (const id of reached) {
    const scripts = all_scripts.find(({ blocks }) => blocks[id]);
    // A call whose function was deleted leads nowhere.
    const procedure =
      CALL_TYPES.includes(scripts?.blocks[id]?.type ?? '') && project_procedures.get_procedure_by_caller_id(id);
    for (const child of Object.keys(scripts?.connections[id] ?? {})) reached.add(child);
    if (procedure) {
      used.add(procedure.def_id);
      reached.add(procedure.def_id);
    }
  }
  return [...used];
}
