// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { load_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { close_project, get_project_info, new_project_info, set_project_info } from '#document/project_info.ts';
import { open_project } from '#document/testing/open_project.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { save_project } from './save_project.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#app/http/http_client.ts', () => ({ http_request: vi.fn(), hide_request_errors: vi.fn() }));

function open_another() {
  close_project();
  set_project_info(new_project_info());
  open_project();
}

test('Save saves the open project, though a save of the one before still runs, and a click waits for that', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await load_client_config({ resources: { default_preview: '' } } as never);
  app_store.dispatch(action_set_user_info_state({ is_login: true }));
  connect_editor_parts({ save_to_cloud });
  vi.spyOn(get_resource_manager(), 'save_to_cdn').mockImplementation(async (data) =>
    [data].flat().map((_, index) => `https://cdn.example/${index}`),
  );
  const answers: (() => void)[] = [];
  vi.mocked(http_request).mockImplementation(async ({ url }) => {
    if (url?.endsWith('/checkname')) return { name: 'Cat' } as never;
    await new Promise<void>((done) => answers.push(done));
    return { id: answers.length } as never;
  });

  open_another();
  void save_project();
  await vi.waitUntil(() => answers.length === 1);
  void save_project();
  open_another();
  const saved = save_project();
  answers[0]?.();
  await vi.waitUntil(() => answers.length === 2);
  answers[1]?.();
  await saved;
  expect(get_project_info().project_id).toBe('2');
});
