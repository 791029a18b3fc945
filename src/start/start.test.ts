// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_set_loader_state } from '#app/store/loader_state.ts';
import { on_action } from '#app/store/on_action.ts';
import type { StartupParams } from '#app/url/url_params.ts';
import { sleep } from '#app/utils/sleep.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_load_tpxp_jsons } from '#files/load/project_load_actions.ts';
import { project_load_sagas } from '#files/load/project_load_sagas.ts';
import { run_next_step } from '#files/save/next_step_task.ts';
import { listen_to_desktop } from './desktop_messages.ts';
import { route_startup_project } from './startup_routing.ts';

const address = vi.hoisted(() => ({ params: {} as Partial<StartupParams> }));
vi.mock('#app/url/url_params.ts', () => ({ get_url_params: () => address.params, is_in_iframe: () => false }));
vi.mock('#document/templates/new_project.ts', () => ({ get_new_project_tpx: () => 'new project' }));
vi.mock('#features/learning/courses/course_flow.tsx', () => ({
  open_course_by_id: () => Promise.reject(new Error('404')),
}));
// The real one brings half the editor along: on a busy machine that takes as long as a test may.
vi.mock('#features/learning/guides/guide_v2_starter.ts', () => ({ start_guide_v2: async () => false }));

const NEW_PROJECT = { tpx_json: 'new project' };
/** What the editor was asked to load, in order. */
const loads: unknown[] = [];
vi.mock('#files/load/open_project.ts', () => ({
  open_project: (source: unknown) => loads.push(source),
  cancel_load() {},
}));
project_load_sagas();
on_action(action_load_tpxp_jsons, (packages) => void loads.push(packages));

/** The main process's side of the desktop window. */
const sent: string[] = [];
const listeners = new Map<string, (...payload: unknown[]) => void>();
const from_main = (channel: string, ...payload: unknown[]) => listeners.get(channel)?.(...payload);

const parts = vi.hoisted(() => ({
  is_unsave_tpx: vi.fn(() => false),
  has_more_to_lose: () => true,
  has_draft: vi.fn(() => false),
  add_unsave_hint: vi.fn(),
  publish: vi.fn(),
}));
vi.mock('#ui_kit/drafts.ts', () => ({
  has_draft: parts.has_draft,
  find_draft: () => (parts.has_draft() ? 'drawing' : undefined),
}));
vi.mock('#files/save/saved_mark.ts', () => parts);
vi.mock('#files/save/unsaved_question.ts', () => parts);
vi.mock('#runtime/control/run_control.ts', () => ({ stop_if_running() {} }));
vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#features/publishing/publish.ts', () => parts);

beforeEach(() => {
  vi.unstubAllGlobals();
  loads.length = 0;
  sent.length = 0;
  address.params = { location_work_id: '' };
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

test.each(['course_id', 'guide_id'])('a %s that leads nowhere opens the template, and says so', async (key) => {
  address.params = { [key]: '123456' };
  route_startup_project();
  await vi.waitFor(() => expect(loads).toEqual([NEW_PROJECT]));
  expect(JSON.stringify(app_store.get_state().snackbar_state)).toContain('open_default_dialog');
});

function start_on_desktop() {
  vi.stubGlobal('navigator', { userAgent: 'electron_for_tavlon4' });
  vi.stubGlobal('desktop_shell', {
    ipc_renderer: {
      send: (channel: string) => sent.push(channel),
      on: (channel: string, listener: never) => listeners.set(channel, listener),
    } as never,
    get_file_path: () => '',
  });
  vi.stubGlobal('FS', { read_file: (file: string) => `"content of ${file}"` });
  listen_to_desktop();
}

test.each([
  [{ location_work_id: '12' }, { id: '12' }],
  [
    { code: 'a', pid: 'b' },
    { code: 'a', pid: 'b' },
  ],
  [{ code: 'a' }, NEW_PROJECT],
  [{ code: 'a', tpx_url: 'u' }, { url: 'u' }],
  [{}, NEW_PROJECT],
])('a browser opened with %o loads %o', (params, load) => {
  address.params = { location_work_id: '', ...params };
  route_startup_project();
  expect(loads).toEqual([load]);
});

test.each([
  ['the work, once', '12', [[true]]],
  ['nothing when a new project opens in its place', undefined, []],
])('a link for publishing publishes %s', (_, work_id, calls) => {
  parts.publish.mockClear();
  address.params = { location_work_id: '12', publish: 'true' };
  route_startup_project();
  expect(parts.publish).not.toHaveBeenCalled();
  app_store.dispatch(action_set_project_state({ work_id }));
  app_events.emit('load_tpx_success');
  app_events.emit('load_tpx_success');
  expect(parts.publish.mock.calls).toEqual(calls);
});

const added = (file: string) => ({ tpxp_jsons: [`content of ${file}`] });

test.each([
  [['/a.tpx4'], [{ path: '/a.tpx4' }]],
  [['/BIG.TPX4'], [{ path: '/BIG.TPX4' }]],
  [['/hero.tpxp4'], [NEW_PROJECT, added('/hero.tpxp4')]],
  [
    ['/hero.tpxp4', '/a.tpx4', '/b.tpx4', '/cat.tpxp4'],
    [{ path: '/b.tpx4' }, added('/hero.tpxp4'), added('/cat.tpxp4'), added('/late.tpxp4')],
  ],
  [[], [NEW_PROJECT]],
])('the desktop started with %j opens all of it, and then guards the window once', async (files, expected) => {
  project_doc_adapter.setDoc(null);
  start_on_desktop();
  for (const file of files) from_main('open-file', file, true);
  route_startup_project();
  if (files.length > 1) from_main('open-file', '/late.tpxp4', false);
  await sleep();
  expect([loads, sent]).toEqual([expected.slice(0, 1), []]);
  project_doc_adapter.setDoc({} as ProjectDocument);
  app_store.dispatch(action_set_loader_state({ is_show: false, type: '' }));
  app_events.emit('load_tpx_success');
  app_events.emit('load_tpx_success');
  await vi.waitFor(() => expect(loads).toEqual(expected));
  expect(sent).toEqual(['change-will-quit']);
});

test('a file that is opened while the editor starts comes first, and the window is guarded at any address', () => {
  start_on_desktop();
  address.params = { location_work_id: '12' };
  from_main('open-file', '/b.tpx4', false);
  expect(loads).toEqual([]);
  route_startup_project();
  route_startup_project();
  expect(loads).toEqual([{ path: '/b.tpx4' }, { id: '12' }]);
  app_events.emit('load_tpx_success');
  expect(new Set(sent)).toEqual(new Set(['change-will-quit']));
});

test('with unsaved changes the user is asked before a file opens and before the window closes, again after going on', () => {
  vi.useFakeTimers();
  start_on_desktop();
  route_startup_project();
  loads.length = 0;
  parts.is_unsave_tpx.mockReturnValue(true);
  from_main('open-file', '/a.tpx4', false);
  expect([loads, parts.add_unsave_hint.mock.calls.length]).toEqual([[], 1]);
  run_next_step();
  expect(loads).toHaveLength(1);
  from_main('close-window', { platform: 'linux' });
  run_next_step();
  project_doc_adapter.setDoc({} as ProjectDocument);
  vi.advanceTimersByTime(1000);
  expect([sent, parts.add_unsave_hint.mock.calls.length]).toEqual([[], 3]);
  run_next_step();
  expect(sent).toEqual([]);
  vi.advanceTimersByTime(1000);
  parts.is_unsave_tpx.mockReturnValue(false);
  from_main('close-window', { platform: 'linux' });
  expect(sent).toEqual(['app-quit', 'app-quit']);
  vi.useRealTimers();
});

test.each([
  ['close-window', { platform: 'linux' }],
  ['open-file', '/a.tpx4'],
])('%s waits for the user to give up what is in an open painter, though the project is saved', (channel, payload) => {
  start_on_desktop();
  route_startup_project();
  loads.length = 0;
  parts.has_draft.mockReturnValue(true);
  const question = () => app_store.get_state().dialog_state.setting.confirm_dialog_setting;
  from_main(channel, payload);
  question()?.btn_left?.callback();
  expect([...sent, ...loads]).toEqual([]);
  from_main(channel, payload);
  question()?.btn_right?.callback();
  expect([...sent, ...loads]).toHaveLength(1);
  parts.has_draft.mockReturnValue(false);
});
