// @vitest-environment page

import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { runtime_wiring } from '#runtime/runtime_wiring.ts';
import { stub_page_frames } from '#runtime/testing/page_frames.ts';
import { stored_scripts } from '#runtime/testing/stored_scripts.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { block, forever, repeat, type TestBlock } from '#vorn/testing';
import { clear_last_compile_result } from '../compile/compile_driver.ts';
import { get_vorn } from '../vorn_instance.ts';
import { is_running, request_stop, start_work, stop_then } from './run_control.ts';
import { run_hooks } from './run_hooks.ts';
import { RunType } from './run_state.ts';

const start = block('start_on_click');
const step = block('self_change_coordinate', { coordinary: 'x', increase: 'increase', value: 1 });
const restart = block('restart');

let frames: ReturnType<typeof stub_page_frames>;
const run_starts = vi.fn();
const run_ends = vi.fn();
beforeAll(() => {
  runtime_wiring();
  run_hooks.add({ test: { start: run_starts, end: run_ends } });
});
beforeEach(() => {
  frames = stub_page_frames();
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => request_stop());

/** Opens a project whose one actor stands at 0 and has these scripts. */
function open(...scripts: TestBlock[][]) {
  const project = structuredClone(open_project());
  Object.assign(project.theatre.actors[MASCOT] ?? {}, { x: 0, block_data_json: stored_scripts(MASCOT, ...scripts) });
  open_project(project);
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: MASCOT, current_scene: SCENE }));
  get_stage_facade().load_stage_from_state();
}

const x = () => get_stage_facade().get_x(MASCOT);
const run_state = () => app_store.get_state().run_state.run_state;

test('a program runs frame by frame; when it has stopped, the stage shows the project again', () => {
  open([start, forever(step)]);
  start_work();
  frames.pass();
  expect([run_state(), x()]).toEqual([RunType.global, 2]);
  const stopped = vi.fn(() => expect([run_state(), x(), frames.next]).toEqual([RunType.stop, 0, undefined]));
  stop_then(stopped);
  expect(stopped).toHaveBeenCalledOnce();
});

test('what waits for the end of a program runs at once when there is none', () => {
  const stopped = vi.fn();
  stop_then(stopped);
  request_stop(stopped);
  expect(stopped).toHaveBeenCalledTimes(2);
});

test('a start during a start does nothing', () => {
  open([start, forever(step)]);
  run_starts.mockClear().mockImplementationOnce(() => start_work());
  start_work();
  expect(run_starts).toHaveBeenCalledOnce();
  expect([run_state(), x()]).toEqual([RunType.global, 1]);
});

test('a program that stops itself in its first frame gets no other one, and its run ends once', () => {
  open([start, step, block('terminate')]);
  run_ends.mockClear();
  for (const run of [1, 2]) {
    start_work();
    expect([run_state(), x(), frames.next]).toEqual([RunType.stop, 0, undefined]);
    request_stop();
    expect(run_ends).toHaveBeenCalledTimes(run);
  }
});

test('a program that restarts itself goes on showing as running, until somebody stops it', () => {
  open([start, repeat(3, step), restart]);
  start_work();
  for (let i = 0; i < 3; i++) frames.pass();
  expect([run_state(), x(), frames.next]).toEqual([RunType.global, 0, undefined]);
  vi.runOnlyPendingTimers();
  expect([run_state(), x()]).toEqual([RunType.global, 1]);

  for (let i = 0; i < 3; i++) frames.pass();
  request_stop();
  vi.runOnlyPendingTimers();
  expect([run_state(), x(), frames.next]).toEqual([RunType.stop, 0, undefined]);
});

test('after a start or a restart that fails the editor has stopped, and can start again', () => {
  open([start, repeat(3, step), restart]);
  const compiler = vi.spyOn(get_vorn(), 'get_compiler').mockReturnValue({ message: 'none' });
  start_work();
  expect(is_running()).toBe(false);
  compiler.mockRestore();
  start_work();
  expect(is_running()).toBe(true);

  for (let i = 0; i < 3; i++) frames.pass();
  vi.spyOn(get_vorn(), 'get_compiler').mockReturnValueOnce({ message: 'none' });
  vi.runOnlyPendingTimers();
  expect(is_running()).toBe(false);
});

test('a saved timer goes when no script of the whole project uses it, not when that is unknown', () => {
  open([start, step]);
  project_doc_ops.timer.add_timer({ x: 1, y: 2 }, 1);
  vi.spyOn(get_stage_facade(), 'set_timer_visibility').mockImplementation(() => {}); // it has no canvas here
  const has_timer = () => Object.keys(open_document().theatre.timer ?? {}).length > 0;
  clear_last_compile_result();
  vi.spyOn(get_vorn(), 'get_compiler').mockReturnValueOnce({ message: 'none' });
  start_work();
  expect(has_timer()).toBe(true);
  start_work();
  expect([is_running(), has_timer()]).toEqual([true, false]);
});

test('blocks that hang together wrongly come loose, and the next start runs the project', () => {
  open([start, step], [step]);
  const scripts = () => open_document().theatre.actors[MASCOT]?.block_data_json ?? stored_scripts('');
  const ids = Object.keys(scripts().blocks);
  const top = ids.find((id) => id.includes('start')) ?? '';
  const loose = ids.findLast((id) => id.includes('coordinate')) ?? '';
  Object.assign(scripts().connections[top] ?? {}, { [loose]: { type: 'next' }, gone: { type: 'next' } });
  start_work();
  expect(is_running()).toBe(false);
  expect(Object.keys(scripts().blocks)).toEqual(ids);
  expect(Object.keys(scripts().connections[top] ?? {})).toHaveLength(1);
  expect(scripts().blocks[loose]).toMatchObject({ parent_id: null, location: [40, 40] });
  expect(app_store.get_state().toast_state.toasts).toMatchObject([{ content: 'compiler/block_error' }]);
  start_work();
  expect(is_running()).toBe(true);
});
