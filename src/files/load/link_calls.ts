import { map_scripts } from '#document/merge/references.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import {
  describe_call,
  find_procedures,
  index_functions,
  is_call,
  settle_functions,
  with_calls_left,
  with_functions,
} from '#plyk';

/**
 * Has all calls know their functions. Older files name them alone, and so does an older editor that writes a file of now:
 * there, whatever function has the name of a call runs.
 */
export function link_calls(tpx: ProjectDocument): ProjectDocument {
  const { scenes, actors } = tpx.theatre;
  const all = Object.values({ ...scenes, ...actors }).map(({ block_data_json }) => block_data_json);
  const procedures = all.flatMap((scripts) => find_procedures(scripts).procedures);
  const calls = all.flatMap(({ blocks }) => Object.values(blocks).filter(is_call).map(describe_call));
  const known = index_functions(procedures);
  const settled = settle_functions(procedures, index_functions([])).map((one) => with_calls_left(one, calls, known));
  return map_scripts(tpx, (scripts) => with_functions(scripts, index_functions(settled)));
}
