import { expect, test, vi } from 'vitest';
import { SignedOut } from '#app/ask_to_sign_in.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { close_project } from '#document/project_info.ts';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { open_project } from '#files/load/open_project.ts';
import { decode_share_code, fetch_project_json } from '#files/load/project_load_api.ts';
import { action_set_selected_code, action_show_restore_history_page } from '../restore_history_list_state.ts';
import { restore_history_version } from './history_version_restore.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#files/load/open_project.ts', () => ({ open_project: vi.fn() }));
vi.mock('#files/load/project_load_api.ts', () => ({
  decode_share_code: vi.fn(async () => 'url'),
  fetch_project_json: vi.fn(),
}));

app_store.dispatch(action_set_user_info_state({ is_login: true }));

test('whoever has gone back to the project is told of no failure', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  app_store.dispatch(action_set_selected_code('A'));
  vi.mocked(fetch_project_json).mockImplementation(async () => {
    app_store.dispatch(action_show_restore_history_page(false));
    throw new Error('Lost');
  });
  await restore_history_version({ code: 'A' });
  expect(app_store.get_state().toast_state.toasts).toEqual([]);
});

test.each([
  ['another project has opened', close_project],
  ['the user has gone back to the project', () => app_store.dispatch(action_show_restore_history_page(false))],
])('an older version that is still being fetched when %s does not open', async (_, leave) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  app_store.dispatch(action_set_selected_code('A'));
  vi.mocked(fetch_project_json).mockImplementation(async () => void leave());
  await restore_history_version({ code: 'A' });
  expect(open_project).not.toHaveBeenCalled();
});

test('after the end of the session, a version is restored once the user has signed in again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('navigator', { userAgent: '' });
  vi.mocked(decode_share_code).mockRejectedValueOnce(new SignedOut());
  vi.mocked(fetch_project_json).mockReset().mockResolvedValue({});
  app_store.dispatch(action_set_selected_code('A'));
  const restoring = restore_history_version({ code: 'A' });
  await vi.waitFor(() => expect(app_store.get_state().dialog_state.display.sign_in).toBe(true));
  app_events.emit('sign_in_success');
  app_store.dispatch(close_dialog({ dialog_type: 'sign_in' }));
  await restoring;
  expect(open_project).toHaveBeenCalledOnce();
});
