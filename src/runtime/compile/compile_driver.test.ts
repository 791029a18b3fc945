// @vitest-environment page
import { expect, test } from 'vitest';
import { generate_tpxc } from '#document/builders/generate_tpxc.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { find_mistake } from '#runtime/control/find_mistake.ts';
import { stored_scripts } from '#runtime/testing/stored_scripts.ts';
import type { CompiledBlock, CompiledEntity } from '#vorn';
import { block, define, give_back, result_of, set, type TestBlock, warp } from '#vorn/testing';
import { get_vorn } from '../vorn_instance.ts';
import { compile_all_workspaces, order_compile_result_by_scene, uses_blocks } from './compile_driver.ts';
import { order_blocks } from './order_blocks.ts';

const start = block('start_on_click');
const hat = block('on_running_group_activated');
const bump = () => block('wait_until', { condition: block('bump', { sprite1: '__self', sprite2: '__edge' }) });

function compile(...scripts: TestBlock[][]): CompiledEntity {
  const project = structuredClone(open_project());
  Object.assign(project.theatre.actors[MASCOT] ?? {}, { block_data_json: stored_scripts(MASCOT, ...scripts) });
  open_project(project);
  const compiled = compile_all_workspaces(false)?.find(({ id }) => id === MASCOT);
  if (!compiled) throw new Error('Nothing was compiled.');
  return compiled;
}

test('scripts run from the top down, in a row from left to right; those without a place come last', () => {
  const at = (...location: [number, number]) => ({ location }) as never;
  const blocks = { a: at(0, 0), b: at(10, 5), c: at(3, 5), d: at(50, -1), e: at(3, 5) };
  expect(Object.keys(order_blocks(blocks)).join('')).toBe('decba');
});

test('only scripts of their scene wait for it; touching knows its block, and whether it is inside a warp', () => {
  const compiled = compile([start, bump()], [hat, warp(block('repeat_n_times', { times: 2, DO: [bump()] }))]);
  const [starting, entering] = Object.keys(compiled.compiled_block_map);
  expect(compiled.running_group_id).toEqual({ [entering ?? '']: SCENE });
  const bumps: unknown[] = [];
  for (const id of [starting, entering]) {
    get_vorn()
      .get_util()
      .block.ast_for_each(compiled.compiled_block_map[id ?? ''] as never, ({ type, id, params }) => {
        if (type === 'bump') bumps.push([params.block_id === id, params.warp]);
      });
  }
  expect(bumps).toEqual([
    [true, undefined],
    [true, true],
  ]);
});

test('"if touching" after a wait knows the question that has ended it, and in a further loop it is a new one', () => {
  const touching = (sprite2: string) => block('bump', { sprite1: '__self', sprite2 });
  const if_touching = (sprite2: string) => block('controls_if', { IF0: touching(sprite2), DO0: [] });
  const { compiled_block_map } = compile([
    start,
    block('wait_until', { condition: touching('ufo') }),
    block('controls_if', { IF0: touching('ufo'), DO0: [if_touching('ufo')] }),
    if_touching('moon'),
    block('repeat_forever', { DO: [if_touching('ufo')] }),
  ]);
  const bumps: CompiledBlock[] = [];
  get_vorn()
    .get_util()
    .block.ast_for_each(Object.values(compiled_block_map)[0] as CompiledBlock, (one) => {
      if (one.type === 'bump') bumps.push(one);
    });
  const awaited = bumps[0]?.id;
  expect(bumps.map(({ params }) => params.awaited_id)).toEqual([undefined, awaited, awaited, undefined, undefined]);
});

test('each scene comes with its actors, and the result tells which blocks it has', () => {
  compile([start, bump()]);
  expect(order_compile_result_by_scene(compile_all_workspaces(false)).map(({ id }) => id)).toEqual([SCENE, MASCOT]);
  expect([uses_blocks(['bump']), uses_blocks(['get_timer'])]).toEqual([true, false]);
});

test('a script of thousands of steps is published whole', () => {
  compile([start, ...Array.from({ length: 20_000 }, () => block('self_go_forward', { steps: 1 }))]);
  const compile_driver = {
    compile_all_workspaces: () => compile_all_workspaces(false) ?? [],
    order_compile_result_by_scene,
    util: get_vorn().get_util(),
  };
  connect_editor_parts({ compile_driver });
  const [, mascot] = generate_tpxc().compile_result;
  let steps = 0;
  for (let step = Object.values(mascot?.compiled_block_map ?? {})[0]; step; step = step.next_block) steps += 1;
  expect(steps).toBe(20_001);
});

test('a function that sometimes gives no result keeps a program from starting when somebody asks for it', () => {
  const sometimes = define('f', [], block('controls_if', { IF0: true, DO0: [give_back(1)] }));
  const call = block('procedures_2_callnoreturn', { NAME: 'f' });
  expect(find_mistake(get_vorn(), [compile([sometimes], [start, call])])).toBeUndefined();
  const asked = compile([sometimes], [start, set('v', result_of('f'))]);
  expect(find_mistake(get_vorn(), [asked])?.error.unique_number).toBe(16);
});
