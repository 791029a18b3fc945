import type { JSONOpList } from 'ot-json1';
import { escape_xml } from '#app/utils/texts.ts';
import { changes_between, record_defaults } from '#coll';
import {
  type BlockDataJson,
  type BlockRecord,
  beside,
  find_procedures,
  name_of,
  PARAMETER_TAG,
  PROCEDURE_BLOCK_INPUT_NAMES,
  type Procedure,
} from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { type Functions, functions_in } from './functions.ts';
import { copy_scripts } from './merge_scripts.ts';
import type { Versions } from './references.ts';

const count_arguments = ({ mutation }: BlockRecord) => mutation.split(`<${PARAMETER_TAG}`).length - 1;

const input_of = (index: number) => `${PROCEDURE_BLOCK_INPUT_NAMES.ARG_PREFIX}${index}`;

/** Gives a call one more argument, the number 0. */
function add_argument({ blocks, connections }: BlockDataJson, call_id: string, param_name: string) {
  const call = blocks[call_id] as BlockRecord;
  const input_name = input_of(count_arguments(call));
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

/** Takes its last argument from a call. A block that somebody has put there is set free. */
function remove_argument({ blocks, connections }: BlockDataJson, call_id: string) {
  const call = blocks[call_id] as BlockRecord;
  const input_name = input_of(count_arguments(call) - 1);
  const mutation = `${call.mutation.slice(0, call.mutation.lastIndexOf(`<${PARAMETER_TAG}`))}</mutation>`;
  const { [input_name]: _, ...shadows } = call.shadows;
  blocks[call_id] = { ...call, mutation, shadows };
  for (const [id, link] of Object.entries(connections[call_id] ?? {})) {
    const argument = blocks[id];
    if (!argument || link.type !== 'input' || link.input_name !== input_name) continue;
    const { [id]: _, ...others } = connections[call_id] ?? {};
    connections[call_id] = others;
    if (argument.is_shadow) {
      delete blocks[id];
      delete connections[id];
    } else blocks[id] = { ...argument, parent_id: null, location: beside(root_of(blocks, call).location) };
  }
}

function root_of(blocks: BlockDataJson['blocks'], block: BlockRecord): BlockRecord {
  const parent = blocks[block.parent_id ?? ''];
  return parent ? root_of(blocks, parent) : block;
}

const surplus_of = (call: BlockRecord, called?: Procedure) =>
  called ? count_arguments(call) - called.param_names.length : 0;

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
  const { functions } = functions_in(joined);
  const by_name = new Map(functions.map((one) => [one.name, one]));
  const [before, own, others] = [base, mine, theirs].map((doc) => misfits_in(functions_in(doc)));
  const is_on_its_way = (id: string) => others?.has(id) && (own?.has(id) || !before?.has(id));
  return (['scenes', 'actors'] as const).flatMap((kind) =>
    Object.entries(joined.theatre[kind]).flatMap(([entity_id, { block_data_json: scripts }]) => {
      let fitting: BlockDataJson | undefined;
      for (const call of find_procedures(scripts).calls) {
        const called = by_name.get(name_of(call));
        const surplus = surplus_of(call, called);
        if (!called || surplus === 0 || is_on_its_way(call.id)) continue;
        fitting ??= copy_scripts(scripts);
        for (const name of called.param_names.slice(count_arguments(call))) add_argument(fitting, call.id, name);
        for (let left = surplus; left > 0; left -= 1) remove_argument(fitting, call.id);
      }
      return fitting ? changes_between(scripts, fitting, ['theatre', kind, entity_id, 'block_data_json']) : [];
    }),
  );
}
