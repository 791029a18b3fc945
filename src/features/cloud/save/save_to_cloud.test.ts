// @vitest-environment page
import { CanceledError } from 'axios';
import { beforeAll, expect, test, vi } from 'vitest';
import { load_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { when } from '#app/store/when.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { close_project, get_project_info, new_project_info, set_project_info } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { open_project } from '#document/testing/open_project.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { action_set_user_info_state } from '../userinfo_state.ts';
import { cancel_save, save_to_cloud } from './save_to_cloud.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#ui_kit/drafts.ts', async (original) => ({ ...(await original<object>()), has_draft: vi.fn(() => false) }));
vi.mock('#app/http/http_client.ts', () => ({ http_request: vi.fn(), hide_request_errors: vi.fn() }));

beforeAll(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await load_client_config({ resources: { default_preview: '' } } as never);
  app_store.dispatch(action_set_user_info_state({ is_login: true }));
  vi.spyOn(get_resource_manager(), 'save_to_cdn').mockImplementation(async (data) =>
    [data].flat().map((_, index) => `https://cdn.example/${index}`),
  );
});

const answer_saves = (store: () => Promise<{ id: number }>) =>
  vi
    .mocked(http_request)
    .mockImplementation(({ url }) =>
      url?.endsWith('/checkname') ? Promise.resolve({ name: 'First' }) : (store() as never),
    );

function open_next() {
  close_project();
  set_project_info(new_project_info({ project_name: 'Next' }));
  open_project();
}

test('a project that opens while another is being stored does not get its id', async () => {
  open_project();
  const store = vi.fn(async () => {
    open_next();
    return { id: 12 };
  });
  answer_saves(store);
  expect(await save_to_cloud()).toBeUndefined();
  expect(store).toHaveBeenCalledOnce();
  expect(get_project_info().project_id).toBeUndefined();
});

test('whoever waits for a save does not go on with the project that has opened since', async () => {
  open_project();
  answer_saves(async () => ({ id: 12 }));
  const saving = save_to_cloud();
  await vi.waitUntil(() => get_project_info().project_id);
  open_next();
  expect(await saving).toBeUndefined();
});

test.each([
  [true, '', ''],
  [false, '/lesson.tpx4', 'Published'],
])('a copy leaves the file and the published name to its original: %s', async (is_save_as, file, name) => {
  let remembered = '/lesson.tpx4';
  const clear_path = () => {
    remembered = '';
  };
  vi.stubGlobal('FS', { get_path: () => remembered, clear_path, exists: () => true });
  open_next();
  app_store.dispatch(action_set_project_state({ release_work_name: 'Published' }));
  answer_saves(async () => ({ id: 12 }));
  expect(await save_to_cloud({ is_save_as })).toBeDefined();
  expect([remembered, app_store.get_state().project_state.release_work_name]).toEqual([file, name]);
  vi.unstubAllGlobals();
});

test('the clock’s next save does not wait to ask to sign in again, with nobody at the computer', async () => {
  open_next();
  app_store.dispatch(action_set_user_info_state({ is_login: false }));
  const first = save_to_cloud({ is_timed_task: true });
  await vi.waitUntil(() => app_store.get_state().dialog_state.display.sign_in);
  await save_to_cloud({ is_timed_task: true });
  app_store.dispatch(close_dialog({ dialog_type: 'sign_in' }));
  await first;
});

test('the clock asks nobody who draws to sign in', async () => {
  open_next();
  app_store.dispatch(action_set_user_info_state({ is_login: false }));
  vi.mocked(has_draft).mockReturnValueOnce(true);
  const is_asking = () => Boolean(app_store.get_state().dialog_state.display.sign_in);
  await Promise.race([save_to_cloud({ is_timed_task: true }), when(is_asking).happens]);
  expect(is_asking()).toBe(false);
});

test('a save that is given up while the cloud-variable service is silent ends at once, and quietly', async () => {
  open_next();
  app_store.dispatch(action_set_user_info_state({ is_login: true }));
  const place = { position: { x: 0, y: 0 }, scale: 1, visible: true };
  open_project({
    ...open_project(),
    cloud_variables: { a: { id: 'a', cvid: 'a', name: 'a', type: 'public', ...place } },
  });
  vi.mocked(http_request).mockImplementation(
    ({ signal }) => new Promise((_, fail) => signal?.addEventListener?.('abort', () => fail(new CanceledError()))),
  );
  const saving = save_to_cloud();
  await vi.waitUntil(() => vi.mocked(http_request).mock.lastCall?.[0].url?.endsWith('/variables-limit/check'));
  cancel_save();
  await vi.waitUntil(() => !app_store.get_state().save_state.is_saving);
  expect(await saving).toBeUndefined();
  expect(app_store.get_state().dialog_state.display.save_fail).toBeFalsy();
});
