// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { init_ui_config } from '#app/store/common_state.ts';
import { on_action } from '#app/store/on_action.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { close_project } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { MASCOT, open_project } from '#document/testing/open_project.ts';
import { action_fetch_tpx_urls_by_id } from '#files/load/project_fetch_actions.ts';
import { get_save_mark, set_saved_mark } from '#files/save/saved_mark.ts';
import { create_coll_work, join_by_invite_code, leave_coll_work } from './coll_http_api.ts';
import { convert_to_coll_work, exit_coll_work, join_by_typed_code, join_coll_work_by_invite } from './coll_work.ts';
import { open_new_project } from './session/coll_dialogs.ts';
import { editor_page } from './session/editor_page.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('./coll_http_api.ts', () => ({
  create_coll_work: vi.fn(),
  join_by_invite_code: vi.fn(),
  leave_coll_work: vi.fn(async () => {}),
}));
vi.mock('./session/coll_dialogs.ts', () => ({ open_new_project: vi.fn() }));
vi.mock('./session/editor_page.ts', () => ({ editor_page: vi.fn() }));
vi.mock('./session/members.ts', () => ({}));

test('whoever has left a work gets a new project, unless they have opened another one meanwhile', async () => {
  await exit_coll_work('1');
  expect(open_new_project).toHaveBeenCalledOnce();
  vi.mocked(leave_coll_work).mockImplementationOnce(async () => close_project() as never);
  await exit_coll_work('1');
  expect(open_new_project).toHaveBeenCalledOnce();
});

test('what is edited while an invite is looked up is not replaced without a question', async () => {
  const open = vi.fn();
  on_action(action_fetch_tpx_urls_by_id, open);
  app_store.dispatch(init_ui_config({ unsaved_dialog: true } as never));
  open_project();
  set_saved_mark(get_save_mark());
  vi.mocked(join_by_invite_code).mockResolvedValue('7');
  await join_coll_work_by_invite('ABC123');
  expect(open).toHaveBeenCalledOnce();
  vi.mocked(join_by_invite_code).mockImplementation(async () => {
    project_doc_ops.actor.set_actor_props(MASCOT, { name: 'edited' });
    return '7';
  });
  await join_coll_work_by_invite('ABC123');
  expect(open).toHaveBeenCalledOnce();
  expect(app_store.get_state().dialog_state.display.confirm).toBe(true);
});

test('whoever types a code is no member before their own changes are settled, and is asked once', async () => {
  const open = vi.fn();
  on_action(action_fetch_tpx_urls_by_id, open);
  app_store.dispatch(init_ui_config({ unsaved_dialog: true } as never));
  open_project();
  set_saved_mark(undefined);
  vi.mocked(join_by_invite_code).mockReset().mockResolvedValue('7');
  join_by_typed_code('ABC123');
  expect(join_by_invite_code).not.toHaveBeenCalled();
  app_store.get_state().dialog_state.setting.confirm_dialog_setting?.btn_mid?.callback?.();
  await vi.waitFor(() => expect(open).toHaveBeenCalledOnce());
  expect(app_store.get_state().dialog_state.display.confirm).not.toBe(true);
});

test('a work that is shared while it is shared already is joined once', async () => {
  open_project();
  app_store.dispatch(action_set_project_state({ work_id: '1' }));
  vi.mocked(create_coll_work).mockImplementation(
    async () => void app_store.dispatch(action_set_project_state({ is_coll_work: true })),
  );
  await convert_to_coll_work();
  expect(editor_page).not.toHaveBeenCalled();
});
