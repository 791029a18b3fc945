import type { JSONOpList } from 'ot-json1';
import { escape_xml } from '#app/utils/texts.ts';
import { changes_between, record_defaults } from '#coll';
import {
  type BlockDataJson,
  type BlockRecord,
  find_procedures,
  name_of,
  PARAMETER_TAG,
  PROCEDURE_BLOCK_INPUT_NAMES,
} from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { type Functions, functions_in } from './functions.ts';
import { copy_scripts } from './merge_scripts.ts';

const count_arguments = ({ mutation }: BlockRecord) => mutation.split(`<${PARAMETER_TAG}`).length - 1;

/** Gives a call one more argument, the number 0. */
function add_argument({ blocks, connections }: BlockDataJson, call_id: string, param_name: string) {
  const call = blocks[call_id] as BlockRecord;
  const input_name = `${PROCEDURE_BLOCK_INPUT_NAMES.ARG_PREFIX}${count_arguments(call)}`;
  const id = `${call_id}_${input_name}`;
  const parameters = call.mutation.match(new RegExp(`<${PARAMETER_TAG}.*(?=</mutation>)`, 's'))?.[0] ?? '';
  const parameter = `<${PARAMETER_TAG} name="${escape_xml(param_name)}" value="0"/>`;
  const mutation = `<mutation name="${escape_xml(name_of(call))}">${parameters}${parameter}</mutation>`;
  const shadow = `<shadow type="math_number" id="${id}" visible="visible"><field name="NUM">0</field></shadow>`;
  blocks[id] = {
    ...record_defaults.block(),
    id,
    type: 'math_number',
    fields: { NUM: '0' },
    is_shadow: true,
    is_output: true,
    parent_id: call_id,
    collapsed: null,
    disabled: null,
    deletable: false,
    movable: true,
    editable: true,
    visible: 'visible',
    comment: null,
  };
  blocks[call_id] = { ...call, mutation, shadows: { ...call.shadows, [input_name]: shadow } };
  const link = { type: 'input', input_type: 'value', input_name } as const;
  connections[call_id] = { ...connections[call_id], [id]: link };
  connections[id] = {};
}

/**
 * One may call a function, or bring back a call, just as another gives it a parameter. Gives the operations that the call
 * then lacks, to the one whose edit comes second: `base` is without the own edits, `mine` with them, and `joined` has those
 * of the others, too.
 */
export function new_parameters(
  base: ProjectDocument,
  mine: ProjectDocument,
  joined: ProjectDocument,
  theirs: ProjectDocument,
): JSONOpList[] {
  const [before, own, all] = [base, mine, joined].map(functions_in) as [Functions, Functions, Functions];
  const their_calls = new Set(functions_in(theirs).calls.map(({ id }) => id));
  const count_parameters = ({ functions }: Functions, id: string) =>
    functions.find(({ def_id }) => def_id === id)?.param_names.length;
  const is_own = (call: BlockRecord, def_id: string) =>
    !their_calls.has(call.id) || count_parameters(own, def_id) !== count_parameters(before, def_id);

  const functions = new Map(all.functions.map((one) => [one.name, one]));
  return (['scenes', 'actors'] as const).flatMap((kind) =>
    Object.entries(joined.theatre[kind]).flatMap(([entity_id, { block_data_json: scripts }]) => {
      let complete: BlockDataJson | undefined;
      for (const call of find_procedures(scripts).calls) {
        const { def_id = '', param_names = [] } = functions.get(name_of(call)) ?? {};
        const missing = param_names.length > 0 ? param_names.slice(count_arguments(call)) : [];
        if (missing.length === 0 || !is_own(call, def_id)) continue;
        complete ??= copy_scripts(scripts);
        for (const name of missing) add_argument(complete, call.id, name);
      }
      return complete ? changes_between(scripts, complete, ['theatre', kind, entity_id, 'block_data_json']) : [];
    }),
  );
}
