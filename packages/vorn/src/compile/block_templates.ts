import { number_of, text_of } from '../blocks/values.ts';
import { VornFault } from '../errors.ts';
import type { CompiledBlock } from './compiled_entity.ts';
import { number_or_text } from './literals.ts';
import type { Scope, ScriptWriter } from './script_writer.ts';
import { branches_of, is_block } from './tree.ts';

/** Writes a block as JavaScript, in which `t` is the running thread. */
type Template = (writer: ScriptWriter, block: CompiledBlock, scope: Scope) => string;

const write_if: Template = (writer, block, scope) => {
  const branches = branches_of(block).map(
    ({ condition, body }) => `if(${writer.input(block, condition, scope)}){${writer.statements(body, scope)}}`,
  );
  const otherwise = writer.statements(block.child_block?.ELSE, scope);
  return branches.length > 0 ? `${branches.join('else ')}else{${otherwise}}` : otherwise;
};

/** A pass of a loop ends the thread's turn, except in a warp, which ends it by its own limits. */
function end_of_pass({ pace }: Scope, is_endless: boolean): string {
  if (pace === 'frame') return 'yield;';
  // An endless loop would else use up the warp's time in every frame.
  const is_turn_over = is_endless ? '--t.passes<=0' : '--t.passes<=0&&t.is_step_over()';
  return pace === 'warp' ? `if(${is_turn_over})yield;` : `if(t.warps===0||${is_turn_over})yield;`;
}

/** In its first turn a script stops here once, so that no loop begins before the others have come as far. */
const before_loop = ({ pace }: Scope) =>
  pace === 'warp' ? '' : 'if(t.stops_at_loop&&t.warps===0){t.stops_at_loop=false;yield;}';

function loop(writer: ScriptWriter, block: CompiledBlock, scope: Scope, head: string, is_endless = false): string {
  const body = writer.statements(block.child_block?.DO, { ...scope, warps_in_loop: 0 });
  return `${before_loop(scope)}${head}{${body}${end_of_pass(scope, is_endless)}}`;
}

const write_tell =
  (is_awaited: boolean): Template =>
  (writer, block, scope) => {
    const told: Scope = { pace: 'frame', param_names: scope.param_names, is_own_entity: false };
    const target = writer.input(block, 'sprite', scope);
    const body = writer.statements(block.child_block?.DO, told);
    return `t.tell(${target},function*(t){${body}},${is_awaited},${writer.at(block)});if(t.held!==0)yield;`;
  };

const write_warp: Template = (writer, block, scope) => {
  if (scope.pace === 'warp') return writer.statements(block.child_block?.DO, scope);
  const warps_in_loop = scope.warps_in_loop === undefined ? undefined : scope.warps_in_loop + 1;
  const body = writer.statements(block.child_block?.DO, { ...scope, pace: 'warp', warps_in_loop });
  return `t.enter_warp();${body}t.warps--;`;
};

const write_return: Template = (writer, block, scope) => {
  if (!scope.param_names) return `${writer.failure(block, 'VORN.USER', 'procedure_return_outside')};`;
  if (block.params.VALUE === undefined) return `${writer.failure(block, 'VORN.USER', 'procedure_return_empty')};`;
  return `return ${writer.input(block, 'VALUE', scope)};`;
};

const write_call: Template = (writer, block, scope) => {
  const procedure = writer.constant(writer.surroundings.find_procedure(String(block.params.NAME)));
  const args: string[] = [];
  for (const [name, param] of Object.entries(block.params)) {
    const index = /^ARG(\d{1,3})$/.exec(name)?.[1];
    if (index !== undefined) args[Number(index)] = writer.value(param, scope, block);
  }
  const values = Array.from(args, (arg) => `,${arg ?? 'undefined'}`).join('');
  const call = `t.call(${procedure},${procedure}.create_body(t${values}),${writer.number_of(block)})`;
  return `(${call}?yield t.value:t.value)`;
};

export const statement_templates: ReadonlyMap<string, Template> = new Map<string, Template>([
  ['controls_if', write_if],
  ['controls_if_no_else', write_if],
  ['repeat_forever', (writer, block, scope) => loop(writer, block, scope, 'for(;;)', true)],
  [
    'repeat_n_times',
    (writer, block, scope) => {
      const left = writer.loop_counter();
      const times = `${writer.constant(number_of)}(${writer.input(block, 'times', scope)})`;
      return loop(writer, block, scope, `for(let ${left}=${times};${left}>0;${left}--)`);
    },
  ],
  [
    'repeat_forever_until',
    (writer, block, scope) => loop(writer, block, scope, `while(!${writer.input(block, 'condition', scope)})`),
  ],
  [
    'wait',
    (writer, block, scope) =>
      `t.sleep(${writer.constant(number_of)}(${writer.input(block, 'time', scope)})*1000);yield;`,
  ],
  [
    'wait_until',
    (writer, block, scope) => `${before_loop(scope)}while(!${writer.input(block, 'condition', scope)})yield;`,
  ],
  [
    'break',
    (writer, block, { warps_in_loop }) =>
      warps_in_loop === undefined
        ? `${writer.failure(block, 'VORN.USER', 'break_with_bad_parent')};`
        : `t.warps-=${warps_in_loop};break;`,
  ],
  ['stop', (writer, block) => `t.stop_scripts(${writer.constant(block.params.scope)});if(t.held!==0)yield;`],
  ['terminate', () => 't.terminate();yield;'],
  ['restart', (writer, block) => `t.restart(${writer.at(block)});yield;`],
  ['tell', write_tell(false)],
  ['sync_tell', write_tell(true)],
  ['warp', write_warp],
  ['procedures_callnoreturn', (writer, block, scope) => `${write_call(writer, block, scope)};`],
  ['procedures_2_callnoreturn', (writer, block, scope) => `${write_call(writer, block, scope)};`],
  ['procedures_return_value', write_return],
  ['procedures_2_return_value', write_return],
  [
    'variables_set',
    (writer, block, scope) => {
      const cell = writer.cell(block.params.VAR, block, scope);
      const value = writer.input(block, 'VALUE', scope);
      return cell ? `${cell}.set(${value});` : `${value};`;
    },
  ],
]);

const write_used_call: Template = (writer, block, scope) =>
  `${writer.constant(returned)}(${write_call(writer, block, scope)},${writer.at(block)})`;

const write_parameter: Template = (writer, block, { param_names }) => {
  if (!param_names) return writer.failure(block, 'VORN.USER', 'procedure_parameter_outside');
  const index = param_names.indexOf(String(block.params.param_name));
  if (index < 0) return writer.failure(block, 'VORN.USER', 'procedure_no_such_parameter');
  return `${writer.constant(given)}(p${index},${writer.at(block)})`;
};

const write_operation: Template = (writer, block, scope) => {
  const operator = new Map([
    ['AND', '&&'],
    ['OR', '||'],
  ]).get(String(block.params.OP));
  if (!operator) return writer.failure(block, 'VORN.USER', 'unknown_run_block_error');
  return `(!!${writer.input(block, 'A', scope)}${operator}!!${writer.input(block, 'B', scope)})`;
};

const write_join: Template = (writer, block, scope) => {
  const text = writer.constant(text_of);
  // Noted with each item: joining it to those before fails when the text grows too long.
  const items = Object.keys(block.params)
    .filter((name) => /^ADD\d+$/.test(name))
    .sort((a, b) => Number(a.slice(3)) - Number(b.slice(3)))
    .map((name) => `${text}(${writer.input(block, name, scope)},${writer.at(block)})`);
  return `(${["''", ...items].join('+')})`;
};

export const reporter_templates: ReadonlyMap<string, Template> = new Map<string, Template>([
  ['math_number', (writer, block) => literal(writer, block, block.params.NUM)],
  ['text', (writer, block) => literal(writer, block, block.params.TEXT)],
  ['logic_boolean', (_writer, block) => String(block.params.BOOL === 'TRUE')],
  ['logic_empty', () => 'false'],
  ['logic_operation', write_operation],
  ['logic_negate', (writer, block, scope) => `(!${writer.input(block, 'BOOL', scope)})`],
  ['text_join', write_join],
  [
    'variables_get',
    (writer, block, scope) => {
      const cell = writer.cell(block.params.VAR, block, scope);
      return cell ? `${cell}.value` : '0';
    },
  ],
  ['procedures_parameter', write_parameter],
  ['procedures_2_parameter', write_parameter],
  ['procedures_callreturn', write_used_call],
  ['procedures_2_callreturn', write_used_call],
]);

function literal(
  writer: ScriptWriter,
  block: CompiledBlock,
  value: CompiledBlock['params'][string] | undefined,
): string {
  if (value === undefined || is_block(value)) return writer.failure(block, 'VORN.USER', 'unknown_run_block_error');
  const read = block.type === 'math_number' && typeof value !== 'boolean' ? number_or_text(value) : value;
  return typeof read === 'string' ? writer.constant(read) : writer.literal(read);
}

function returned(value: unknown): unknown {
  if (value === undefined) throw new VornFault(['VORN.USER', 'procedure_used_return_undefined']);
  return value;
}

function given(argument: unknown): unknown {
  if (argument === undefined) throw new VornFault(['VORN.USER', 'proc_parameter_without_value']);
  return argument;
}
