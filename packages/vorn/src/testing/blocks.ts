import { operators } from '../blocks/operators.ts';
import { reporter_templates, statement_templates } from '../compile/block_templates.ts';
import { LITERAL_FIELDS } from '../compile/literals.ts';
import type { CompileInput } from '../compile/source_blocks.ts';

/** Whether the runtime runs blocks of this type without a registered function. */
export const is_built_in = (type: string) =>
  [statement_templates, reporter_templates, operators, LITERAL_FIELDS].some((table) => table.has(type));

/**
 * Scripts for tests, written as a child sees them. A text is a field; a number, a boolean, a block and `text(...)`
 * stand in an input; a list of blocks is a body.
 */
export type TestBlock = { type: string; parts: Record<string, TestPart>; id?: string; disabled?: true };
export type TestPart = string | number | boolean | TestBlock | TestBlock[];

export function block(type: string, parts: Record<string, TestPart> = {}, id?: string): TestBlock {
  return { type, parts, ...(id !== undefined && { id }) };
}

export const text = (value: string) => block('text', { TEXT: value });
export const get = (variable_id: string) => block('variables_get', { VAR: variable_id });
export const set = (variable_id: string, VALUE: TestPart) => block('variables_set', { VAR: variable_id, VALUE });
export const repeat = (times: TestPart, ...DO: TestBlock[]) => block('repeat_n_times', { times, DO });
export const forever = (...DO: TestBlock[]) => block('repeat_forever', { DO });
export const warp = (...DO: TestBlock[]) => block('warp', { DO });
/** Notes a value, with the frame and the entity in which it was said. */
export const say = (value: TestPart, id?: string) =>
  block('say', { value: typeof value === 'string' ? text(value) : value }, id);

export function define(name: string, param_names: string[], ...STACK: TestBlock[]): TestBlock {
  const params = param_names.map((param_name, i) => [
    `PARAMS${i}`,
    block('procedures_2_stable_parameter', { param_name }),
  ]);
  return block('procedures_2_defnoreturn', { NAME: name, STACK, ...Object.fromEntries(params) }, `define ${name}`);
}

export function call(name: string, ...args: TestPart[]): TestBlock {
  return block('procedures_2_callnoreturn', { NAME: name, ...named_args(args) });
}

export function result_of(name: string, ...args: TestPart[]): TestBlock {
  return block('procedures_2_callreturn', { NAME: name, ...named_args(args) });
}

export const param = (param_name: string) => block('procedures_2_parameter', { param_name });
export const give_back = (VALUE: TestPart) => block('procedures_2_return_value', { VALUE });

function named_args(args: TestPart[]) {
  return Object.fromEntries(args.map((arg, i) => [`ARG${i}`, arg]));
}

/** The stored form of an entity's scripts, each of which is a hat with the blocks below it. */
export function entity(id: string, ...scripts: TestBlock[][]): CompileInput {
  const blocks: CompileInput['blocksJSON']['blocks'] = {};
  const connections: CompileInput['blocksJSON']['connections'] = {};
  let count = 0;
  const add = ({ type, parts, id: own_id, disabled }: TestBlock): string => {
    const block_id = own_id ?? `${id} ${type} ${count++}`;
    const fields: Record<string, string> = {};
    const is_output = /^(math_|logic_|text|variables_get|procedures_2_(parameter|callreturn))/.test(type);
    blocks[block_id] = {
      id: block_id,
      type,
      fields,
      disabled: disabled ?? null,
      is_shadow: false,
      is_output,
      mutation: '',
      shadows: {},
    };
    const children: (typeof connections)[string] = {};
    connections[block_id] = children;
    for (const [input_name, part] of Object.entries(parts)) {
      if (typeof part === 'string') fields[input_name] = part;
      else if (Array.isArray(part)) {
        const first = add_stack(part);
        if (first) children[first] = { type: 'input', input_type: 'statement', input_name };
      } else children[add(as_block(part))] = { type: 'input', input_type: 'value', input_name };
    }
    return block_id;
  };
  const add_stack = (stack: TestBlock[]): string | undefined => {
    const ids = stack.map(add);
    ids.forEach((block_id, i) => {
      const next = ids[i + 1];
      if (next !== undefined) connections[block_id] = { ...connections[block_id], [next]: { type: 'next' } };
    });
    return ids[0];
  };
  for (const script of scripts) add_stack(script);
  return { id, blocksJSON: { blocks, connections, comments: {} } };
}

function as_block(part: number | boolean | TestBlock): TestBlock {
  if (typeof part === 'number') return block('math_number', { NUM: String(part) });
  if (typeof part === 'boolean') return block('logic_boolean', { BOOL: part ? 'TRUE' : 'FALSE' });
  return part;
}
