import type { JSONOpList } from 'ot-json1';
import { changes_between, is_same } from '#coll';
import { name_of, type Procedure, surplus_of, with_fitting_calls } from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { type Functions, functions_in } from './functions.ts';
import type { Versions } from './references.ts';

function misfits_in({ functions, calls }: Functions) {
  const by_name = new Map(functions.map((one) => [one.name, one]));
  return new Set(calls.filter((call) => surplus_of(call, by_name.get(name_of(call)))).map(({ id }) => id));
}

/**
 * One may call a function, or bring it back, just as another gives it a parameter or takes one away. Gives the operations
 * after which the calls in `joined` have as many arguments as their functions take. Those that do not fit in `theirs` either
 * are left alone: only half of an edit has arrived, and the rest is on its way, unless it is the user's own and gives way.
 */
export function fitting_arguments({ base, mine, theirs }: Versions, joined: ProjectDocument): JSONOpList[] {
  const [old, own, now] = [base, mine, joined].map(functions_in) as [Functions, Functions, Functions];
  const [misfits_before, own_misfits, their_misfits] = [old, own, functions_in(theirs)].map(misfits_in);
  const by_name = new Map(now.functions.map((one) => [one.name, one]));
  const parameters_in = ({ functions }: Functions, id: string) =>
    functions.find(({ def_id }) => def_id === id)?.param_names;
  /** The function takes what the user has made it take. */
  const is_own_edit = ({ def_id, param_names }: Procedure) =>
    is_same(param_names, parameters_in(own, def_id)) && !is_same(param_names, parameters_in(old, def_id));
  const has_own = new Set(own.calls.map(({ id }) => id));
  function is_on_its_way(id: string, called: Procedure) {
    if (!their_misfits?.has(id)) return false;
    return own_misfits?.has(id) || !(misfits_before?.has(id) || (has_own.has(id) && is_own_edit(called)));
  }
  return (['scenes', 'actors'] as const).flatMap((kind) =>
    Object.entries(joined.theatre[kind]).flatMap(([entity_id, { block_data_json: scripts }]) => {
      const fitting = with_fitting_calls(scripts, (call) => {
        const called = by_name.get(name_of(call));
        return called && !is_on_its_way(call.id, called) ? called : undefined;
      });
      return changes_between(scripts, fitting, ['theatre', kind, entity_id, 'block_data_json']);
    }),
  );
}
