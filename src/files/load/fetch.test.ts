// @vitest-environment page
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { on_action } from '#app/store/on_action.ts';
import { remove_toast } from '#app/store/toast_state.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { close_project, get_project_info, new_project_info } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { start_offline_desktop } from '../testing/desktop.ts';
import { action_set_cancel_resource_state, action_set_load_resource_state } from './load_progress_state.ts';
import { open_project } from './open_project.ts';
import {
  action_fetch_tpx_by_code,
  action_fetch_tpx_by_url,
  action_fetch_tpx_urls_by_id,
  action_fetch_tpxps_by_urls,
} from './project_fetch_actions.ts';
import { action_load_tpx_json, action_load_tpxp_jsons } from './project_load_actions.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#blocks/engine/workspace/workspace_panel.ts');
vi.mock('#runtime/compile/compile_driver.ts');

vi.mock('#app/http/http_client.ts', () => ({ http_request: vi.fn() }));

const { dispatch, get_state } = app_store;
const question = () =>
  get_state().dialog_state.display.confirm && get_state().dialog_state.setting.confirm_dialog_setting;
const notices = () => get_state().toast_state.toasts.map(({ content }) => content);
const opened = (name: string) =>
  vi.waitFor(() => {
    expect(get_state().loader_state.is_show).toBe(false);
    expect(get_state().project_state.work_name).toBe(name);
  });

/** What lies behind the URLs of the network; anything else cannot be fetched. */
let network: Record<string, unknown> = {};

beforeAll(start_offline_desktop);

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('fetch', async (url: string) => {
    if (url in network) return new Response(JSON.stringify(network[url]));
    throw new TypeError('Failed to fetch');
  });
  dispatch(close_dialog({ dialog_type: 'confirm' }));
  dispatch(action_set_load_resource_state({ is_cancel: false }));
  const before = project_doc_adapter.getDoc();
  dispatch(action_load_tpx_json({ tpx_json: { ...get_new_project_tpx(), project_name: 'Open' } }));
  // The one before may have had the same name.
  await vi.waitFor(() => expect(project_doc_adapter.getDoc() === before).toBe(false));
  await opened('Open');
  for (const { id } of get_state().toast_state.toasts) dispatch(remove_toast(id));
});

const work = (...source_urls: string[]) => ({ name: 'Cloud', ide_type: 'TAVLON', source_urls, role: 1 });
const refusal = (error_code: string) =>
  Object.assign(new Error('refused'), { isAxiosError: true, response: { status: 403, data: { error_code } } });

test('a work opens with what the server knows of it', async () => {
  network = { 'https://cdn/new': get_new_project_tpx() };
  vi.mocked(http_request).mockResolvedValue({ ...work('https://cdn/new'), updated_time: 7, sample_id: 3 });
  dispatch(action_fetch_tpx_urls_by_id({ id: '12' }));
  await opened('Cloud');
  expect(get_state().project_state).toMatchObject({ work_id: '12', timestamp: 7000, base_sample_project_id: '3' });
});

test.each([
  ['a copy', 'copy', 'TAVLON', 'Cloud-Copy'],
  ['a work of another editor', undefined, 'KORVEL', 'Cloud'],
] as const)('%s of a published work is neither published nor saved', async (_, open_as, ide_type, name) => {
  network = { 'https://cdn/new': get_new_project_tpx() };
  const published = { published_status: 1, updated_time: 7, preview: 'https://cdn/cover' };
  vi.mocked(http_request).mockResolvedValue({ ...work('https://cdn/new'), ...published, ide_type });
  dispatch(action_set_project_state({ offline_timestamp: 5, work_introduction: 'of the project before' }));
  dispatch(action_fetch_tpx_urls_by_id({ id: '12', open_as }));
  await opened(name);
  const unsaved = { timestamp: 0, offline_timestamp: 0, preview: '' };
  expect(get_state().project_state).toMatchObject({ ...unsaved, published_status: 0, work_introduction: '' });
  expect(get_project_info().project_id).toBeUndefined();
});

test.each([
  [refusal('40204002'), 'open_project_error/work_not_exist'],
  [refusal('40204003'), 'open_project_error/no_permission'],
  [undefined, 'open_project_error/operation_error'],
  [work(), 'open_project_error/operation_error'],
  [work('https://cdn/gone'), 'open_project_error/operation_error'],
])('a work that cannot be fetched (%o) leaves the open project', async (answer, notice) => {
  const before = project_doc_adapter.getDoc();
  if (answer instanceof Error) vi.mocked(http_request).mockRejectedValue(answer);
  else vi.mocked(http_request).mockResolvedValue(answer);
  dispatch(action_fetch_tpx_urls_by_id({ id: '12' }));
  await vi.waitFor(() => expect(notices()).toEqual([notice]));
  await opened('Open');
  expect(project_doc_adapter.getDoc()).toBe(before);
});

test.each([
  ['is given up', () => void dispatch(action_set_cancel_resource_state()), 'Open', false],
  ['is refused', (refuse: () => void) => refuse(), 'Open', false],
  [
    'gives way to another project',
    () => void dispatch(action_load_tpx_json({ tpx_json: { ...get_new_project_tpx(), project_name: 'Later' } })),
    'Later',
    false,
  ],
  [
    'brings its document',
    () =>
      open_project({ tpx_json: get_new_project_tpx(), origin: { info: new_project_info({ project_name: 'Ours' }) } }),
    'Ours',
    true,
  ],
])('the join of a co-edited work that %s ends in an answer', async (_, go_on, name, is_open) => {
  vi.mocked(http_request).mockResolvedValue({ ...work(), is_coll_work: true });
  const join_work = vi.fn(
    (_id: string, _origin: unknown, signal: AbortSignal) =>
      new Promise<boolean>((answer) => {
        refuse = () => answer(false);
        signal.addEventListener('abort', () => answer(is_open));
      }),
  );
  let refuse = () => {};
  connect_editor_parts({ join_work });
  const answer = open_project({ id: '12' });
  await vi.waitFor(() => expect(join_work).toHaveBeenCalled());
  expect(get_state().loader_state.is_show).toBe(true);
  await go_on(refuse);
  expect(await answer).toBe(is_open);
  await opened(name);
  expect(notices()).toEqual([]);
});

test.each([
  ['refused', refusal('40204003'), 'no_project_permission'],
  ['lost on the line', Object.assign(new Error('Network Error'), { isAxiosError: true }), 'open_default_dialog'],
])(
  'without an open project, the user is told of a shared one that is %s, and gets a new one',
  async (_, error, tip) => {
    project_doc_adapter.clearDoc();
    vi.mocked(http_request).mockRejectedValue(error);
    dispatch(action_fetch_tpx_by_code({ code: 'a', pid: get_client_config().api.pid }));
    await vi.waitFor(() => expect(question()).toMatchObject({ tip: `open_project_error/${tip}` }));
    expect(project_doc_adapter.getDoc()).toBeNull();
    question()?.btn_right?.callback();
    await opened('New project');
  },
);

test('of a work whose newest document is lost the saved copies are tried: one is asked for, then the next is taken', async () => {
  network = { 'https://cdn/2': { message: 'Not found' }, 'https://cdn/3': get_new_project_tpx() };
  vi.mocked(http_request).mockResolvedValue(work('https://cdn/1', 'https://cdn/2', 'https://cdn/3'));
  dispatch(action_fetch_tpx_urls_by_id({ id: '12' }));
  await vi.waitFor(() => expect(question()).toMatchObject({ tip: 'open_project_error/open_next_dialog' }));
  question()?.btn_right?.callback();
  await opened('Cloud');
});

test('so is the saved copy of the open work when its document has to be fetched again', async () => {
  network = { 'https://cdn/new': get_new_project_tpx(), 'https://cdn/old': get_new_project_tpx() };
  vi.mocked(http_request).mockResolvedValue(work('https://cdn/new', 'https://cdn/old'));
  dispatch(action_fetch_tpx_urls_by_id({ id: '12' }));
  await opened('Cloud');
  delete network['https://cdn/new'];
  dispatch(action_fetch_tpx_by_url({ url: 'https://cdn/new', retain_tpx_info: true }));
  await vi.waitFor(() => expect(question()).toMatchObject({ tip: 'open_project_error/open_next_dialog' }));
  question()?.btn_right?.callback();
  await vi.waitFor(() => expect(get_project_info()).toMatchObject({ project_id: '12', url_index: 1 }));
  await opened('Cloud');
});

const fetch_document = vi.fn(() => new Promise(() => {}));

test.each([
  ['what the server knows of the work', http_request, new Promise(() => {})],
  ['its document', fetch_document, Promise.resolve(work('https://cdn/slow'))],
])('a load that is given up while %s is on its way changes nothing', async (_, request, answer) => {
  vi.stubGlobal('fetch', fetch_document);
  vi.mocked(http_request).mockClear().mockReturnValue(answer);
  dispatch(action_fetch_tpx_urls_by_id({ id: '12' }));
  await vi.waitFor(() => expect(request).toHaveBeenCalled());
  dispatch(action_set_cancel_resource_state());
  await opened('Open');
  expect(notices()).toEqual([]);
});

test('all packages that can be fetched come into the project that was open when they were asked for', async () => {
  const came: unknown[] = [];
  on_action(action_load_tpxp_jsons, ({ tpxp_jsons }) => void came.push(...tpxp_jsons));
  const cat = { url: 'https://cdn/cat', name: 'Mia' };
  const dog = { url: 'https://cdn/dog', name: 'Rex' };
  const named = (name: string) => ({ theatre: { entity: { name } } });
  network = { [cat.url]: named('cat'), [dog.url]: named('dog') };
  dispatch(action_fetch_tpxps_by_urls({ urls: [{ url: 'https://cdn/gone', name: 'Tim' }, cat] }));
  dispatch(action_fetch_tpxps_by_urls({ urls: [dog] }));
  await vi.waitFor(() => expect(new Set(came)).toEqual(new Set([named('Mia'), named('Rex')])));
  expect(notices()).toEqual(['open_project_error/bad_network_notice']);

  dispatch(action_fetch_tpxps_by_urls({ urls: [cat] }));
  close_project();
  dispatch(action_fetch_tpxps_by_urls({ urls: [dog] }));
  await vi.waitFor(() => expect(came).toHaveLength(3));
  expect(came[2]).toEqual(named('Rex'));
});
