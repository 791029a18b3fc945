import { map_scripts, scripts_in } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import { callers_in, functions_in, index_functions, settle_functions, with_calls_left, with_functions } from '#plyk';

/**
 * Has all calls know their functions. Older files name them alone, and so does an older editor that writes a file of now:
 * there, whatever function has the name of a call runs.
 */
export function link_calls(tpx: ProjectDocument): ProjectDocument {
  const all = scripts_in(tpx);
  const known = functions_in(all);
  const callers = callers_in(all);
  const settled = settle_functions(known, index_functions([]));
  const functions = index_functions(settled.map((one) => with_calls_left(one, callers, known)));
  return map_scripts(tpx, (scripts) => with_functions(scripts, functions));
}
