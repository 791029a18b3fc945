/** The arguments of calls in stored scripts. */
import { beside } from '../stored/beside.ts';
import type { BlockConnection, BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import { escape_text } from '../stored/xml_text.ts';
import { PARAMETER_TAG, PROCEDURE_BLOCK_INPUT_NAMES } from './procedure_names.ts';
import { find_procedures, name_of, type Procedure } from './procedure_records.ts';

const count_arguments = ({ mutation }: BlockRecord) => mutation.split(`<${PARAMETER_TAG}`).length - 1;

/** How many arguments a call has too many; below zero if it lacks some. */
export const surplus_of = (call: BlockRecord, called?: Procedure) =>
  called ? count_arguments(call) - called.param_names.length : 0;

/** The scripts whose calls have as many arguments as their functions take. `find_called` gives none for those to leave alone. */
export function with_fitting_calls(
  scripts: BlockDataJson,
  find_called: (call: BlockRecord) => Procedure | undefined,
): BlockDataJson {
  let fitting: BlockDataJson | undefined;
  for (const call of find_procedures(scripts).calls) {
    const called = find_called(call);
    const surplus = surplus_of(call, called);
    if (!called || surplus === 0) continue;
    // One copy for all calls: there may be thousands of blocks.
    fitting ??= { ...scripts, blocks: { ...scripts.blocks }, connections: { ...scripts.connections } };
    for (const name of called.param_names.slice(count_arguments(call))) add_argument(fitting, call.id, name);
    for (let left = surplus; left > 0; left -= 1) remove_argument(fitting, call.id);
  }
  return fitting ?? scripts;
}

const input_of = (index: number) => `${PROCEDURE_BLOCK_INPUT_NAMES.ARG_PREFIX}${index}`;

const is_in = (link: BlockConnection, input_name: string) => link.type === 'input' && link.input_name === input_name;

/** Gives a call one more argument: the number 0, unless something has come there already. */
function add_argument({ blocks, connections }: BlockDataJson, call_id: string, param_name: string) {
  const call = blocks[call_id] as BlockRecord;
  const input_name = input_of(count_arguments(call));
  const id = `${call_id}_${input_name}`;
  const parameters = call.mutation.match(new RegExp(`<${PARAMETER_TAG}.*(?=</mutation>)`, 's'))?.[0] ?? '';
  const parameter = `<${PARAMETER_TAG} name="${escape_text(param_name)}" value="0"/>`;
  const mutation = `<mutation name="${escape_text(name_of(call))}">${parameters}${parameter}</mutation>`;
  const shadow = `<shadow type="math_number" id="${id}" visible="visible"><field name="NUM">0</field></shadow>`;
  blocks[call_id] = { ...call, mutation, shadows: { [input_name]: shadow, ...call.shadows } };
  if (Object.values(connections[call_id] ?? {}).some((link) => is_in(link, input_name))) return;
  blocks[id] = {
    id,
    type: 'math_number',
    location: [0, 0],
    shadows: {},
    fields: { NUM: '0' },
    field_constraints: {},
    field_extra_attr: {},
    mutation: '',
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
  const link: BlockConnection = { type: 'input', input_type: 'value', input_name };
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
    if (!argument || !is_in(link, input_name)) continue;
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
