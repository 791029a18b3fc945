// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { open_project as open_test_project } from '#document/testing/open_project.ts';
import { open_project } from '#files/load/open_project.ts';
import { warn_of_failure } from './coll_dialogs.ts';
import { editor_page } from './editor_page.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#files/load/open_project.ts', () => ({ open_project: vi.fn(async () => false) }));
vi.mock('./coll_dialogs.ts');

const rejoin = vi.fn();
const page = editor_page('7', {}, rejoin);
const asked = vi.mocked(warn_of_failure);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  open_test_project();
  app_store.dispatch(action_set_project_state({ work_id: '7', is_coll_work: true }));
  page.show_connection('connected');
});

test('who asks to reconnect while the work cannot be looked up is connected later', () => {
  page.warn('refused');
  asked.mock.lastCall?.[1]();
  expect(open_project).toHaveBeenCalledWith({ id: '7' });
  vi.runAllTimers();
  expect(rejoin).toHaveBeenCalledOnce();
});

test('who edits a work offline is connected later without another question, unless they open it anew', () => {
  page.warn('join');
  const [, edit_offline] = asked.mock.lastCall?.[2] ?? [];
  edit_offline?.();
  // After an attempt of the user's own.
  page.warn('join');
  expect(asked).toHaveBeenCalledOnce();
  vi.runAllTimers();
  expect(rejoin).toHaveBeenCalledOnce();
  app_store.dispatch(action_set_project_state({ work_id: '8' }));
  page.warn('join');
  expect(asked).toHaveBeenCalledTimes(2);
});
