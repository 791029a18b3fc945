import { Window } from 'happy-dom';
import { describe, expect, test } from 'vitest';
import {
  block,
  call,
  define,
  entity,
  forever,
  give_back,
  param,
  repeat,
  result_of,
  say,
  set,
  type TestBlock,
  warp,
} from '../testing/blocks.ts';
import { compile, create_runtime } from '../testing/program.ts';
import type { CompiledBlock } from './compiled_entity.ts';
import type { CompileInput, SourceBlock } from './source_blocks.ts';

const dom_parser = new new Window().DOMParser() as unknown as DOMParser;
const start = block('start_on_click');

test('scripts become trees of plain data, with the enclosing block as the parent', () => {
  const runtime = create_runtime();
  const cat = entity('cat', [
    block('start_on_click', {}, 'hat'),
    block('warp', { DO: [block('bump', {}, 'inner')] }, 'warp'),
    block('bump', {}, 'below'),
  ]);
  const [compiled] = compile(runtime, [cat]);
  const nodes: Record<string, CompiledBlock> = {};
  runtime.vorn.get_util().block.ast_for_each(compiled?.compiled_block_map.hat as CompiledBlock, (node) => {
    nodes[node.id] = node;
  });
  expect(Object.keys(nodes)).toEqual(['hat', 'warp', 'inner', 'below']);
  expect(nodes.inner?.parent_block).toBe(nodes.warp);
  expect(nodes.below?.parent_block).toBeUndefined();
  const copy = runtime.vorn.get_util().misc.ce_without_cyclical_references(compiled as NonNullable<typeof compiled>);
  expect(JSON.parse(JSON.stringify(copy))).toEqual({
    id: 'cat',
    compiled_block_map: {
      hat: {
        id: 'hat',
        type: 'start_on_click',
        params: {},
        next_block: {
          id: 'warp',
          type: 'warp',
          params: {},
          child_block: { DO: { id: 'inner', type: 'bump', params: {} } },
          next_block: { id: 'below', type: 'bump', params: {} },
        },
      },
    },
    procedures: {},
    running_group_id: {},
  });
});

test('only hats that are switched on and procedures are compiled, in stored order', () => {
  const runtime = create_runtime();
  const scripts = [
    [start],
    [say('loose')],
    [{ ...block('when'), disabled: true as const }],
    [define('f', ['x'])],
    [block('when')],
  ];
  const [compiled] = compile(runtime, [entity('cat', ...scripts)]);
  expect(Object.values(compiled?.compiled_block_map ?? {}).map(({ type }) => type)).toEqual(['start_on_click', 'when']);
  expect(compiled?.procedures['define f']?.param_names).toEqual(['x']);
  const { has_block_of_types } = runtime.vorn.get_util().block;
  expect([has_block_of_types(compiled ?? [], ['when']), has_block_of_types([], ['when'])]).toEqual([true, false]);
});

const record = (type: string, more: Partial<SourceBlock> = {}): SourceBlock => ({
  id: type,
  type,
  fields: {},
  disabled: null,
  is_shadow: false,
  is_output: null,
  mutation: '',
  shadows: {},
  ...more,
});

test("an input without a block takes its shadow's text", () => {
  const runtime = create_runtime({}, dom_parser);
  const shadows = {
    times:
      "<shadow type='math_number' id='s' visible='visible'><field name='NUM' constraints='0,,'>2.5</field></shadow>",
    nested:
      "<shadow type='join' id='j'><value name='A'><shadow type='text' id='a'/><block type='word' id='w'><field name='W'>a &lt; b</field></block></value></shadow>",
    slot: "<empty type='logic_empty' id='e'><field name='BOOL'></field></empty>",
    broken: "<shadow type='math",
    DO: '',
  };
  const mutation = "<mutation><arg name='a'></arg><arg name='b'/></mutation>";
  const definition = record('procedures_defnoreturn', { fields: { NAME: 'old' }, mutation });
  const blocks = { top: record('start_on_click', { shadows }), def: definition };
  const [compiled] = compile(runtime, [{ id: 'cat', blocksJSON: { blocks, connections: {} } }]);
  expect(compiled?.compiled_block_map.top?.params).toEqual({
    times: { id: 's', type: 'math_number', params: { NUM: 2.5 } },
    nested: { id: 'j', type: 'join', params: { A: { id: 'w', type: 'word', params: { W: 'a < b' } } } },
    slot: { id: 'e', type: 'logic_empty', params: { BOOL: '' } },
  });
  expect(compiled?.procedures.def?.param_names).toEqual(['a', 'b']);
});

const next = { type: 'next' } as const;
const value = (input_name: string) => ({ type: 'input', input_type: 'value', input_name }) as const;

test.each<[string, CompileInput['blocksJSON'], string]>([
  ['a missing child', { blocks: { a: record('a') }, connections: { a: { gone: next } } }, 'a'],
  ['a circle', { blocks: { a: record('a'), b: record('b') }, connections: { a: { b: next }, b: { a: next } } }, 'b'],
  [
    'a block in two places',
    {
      blocks: { a: record('a'), b: record('b'), c: record('c') },
      connections: { a: { c: next }, b: { c: value('x') } },
    },
    'c',
  ],
  [
    'a call without a name',
    { blocks: { a: record('when'), b: record('procedures_2_callnoreturn') }, connections: { a: { b: next } } },
    'b',
  ],
])('%s is an error that names its block', (_, blocksJSON, block_id) => {
  const compiler = create_runtime().vorn.get_compiler();
  const compiled = 'compile' in compiler && compiler.compile([{ id: 'cat', blocksJSON }]);
  expect(compiled).toMatchObject({ error: { annotation: { block_id, entity_id: 'cat' } } });
});

test('blocks nested deeper than anybody can read are an error, not an exception', () => {
  const ids = Array.from({ length: 100_000 }, (_, i) => `b${i}`);
  const blocks = Object.fromEntries(ids.map((id, i) => [id, record(i === 0 ? 'when' : 'logic_negate')]));
  const connections = Object.fromEntries(ids.slice(1).map((id, i) => [`b${i}`, { [id]: value('BOOL') }]));
  const compiler = create_runtime().vorn.get_compiler();
  const compiled = 'compile' in compiler && compiler.compile([{ id: 'cat', blocksJSON: { blocks, connections } }]);
  expect(compiled).toMatchObject({ error: { error: { unique_number: 3 } } });
});

describe('lint', () => {
  const culprit = (type: string, parts = {}) => block(type, parts, 'culprit');
  const if_else = (yes: TestBlock, ...no: TestBlock[]) => block('controls_if', { IF0: true, DO0: [yes], ELSE: no });

  test.each<[string, TestBlock[][], [string, number, string][]]>([
    ['a break outside of loops', [[start, culprit('break')]], [['VORN.COMPILER.USER', 0, 'culprit']]],
    [
      'a break in a tell in a loop',
      [[start, forever(block('tell', { DO: [culprit('break')] }))]],
      [['VORN.COMPILER.USER', 0, 'culprit']],
    ],
    ['a break in a loop', [[start, forever(warp(block('break')))]], []],
    [
      'a parameter outside',
      [[start, say(culprit('procedures_2_parameter', { param_name: 'x' }))]],
      [['VORN.COMPILER.USER', 1, 'culprit']],
    ],
    [
      'a return outside',
      [[start, culprit('procedures_2_return_value', { VALUE: 1 })]],
      [['VORN.COMPILER.USER', 5, 'culprit']],
    ],
    [
      'a return of nothing',
      [[define('f', [], culprit('procedures_2_return_value'))]],
      [['VORN.COMPILER.USER', 2, 'culprit']],
    ],
    [
      'an unknown parameter',
      [[define('f', ['x'], say(culprit('procedures_2_parameter', { param_name: 'y' })))]],
      [['VORN.COMPILER.USER', 4, 'culprit']],
    ],
    ['a number without a number', [[start, say(culprit('math_number'))]], [['VORN.COMPILER.USER', 3, 'culprit']]],
    [
      'a switched off value',
      [[start, say({ ...culprit('procedures_2_callreturn', { NAME: 'f' }), disabled: true })]],
      [['VORN.COMPILER.USER', 8, 'culprit']],
    ],
    ['loose blocks', [[culprit('break')]], []],
    ['a path without return', [[define('f', [], if_else(give_back(1)))]], [['VORN.USER', 16, 'define f']]],
    [
      'a return in a loop that may not run',
      [[define('f', [], repeat(3, give_back(1)))]],
      [['VORN.USER', 16, 'define f']],
    ],
    ['returns on all paths', [[define('f', [], if_else(give_back(1), forever(say('x'))))]], []],
    ['no return at all', [[define('f', [], say('x'))]], []],
    [
      'a good program',
      [[start, set('n', result_of('f', 1)), call('f', 1)], [define('f', ['x'], give_back(param('x')))]],
      [],
    ],
  ])('%s', (_, scripts, expected) => {
    const runtime = create_runtime();
    const { errors } = runtime.vorn.lint(compile(runtime, [entity('cat', ...scripts)]), []);
    const found = errors.map(({ category, error, annotation }) => [
      category.unique_code,
      error.unique_number,
      annotation.block_id,
    ]);
    expect(found).toEqual(expected);
  });
});
