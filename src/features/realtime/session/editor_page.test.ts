// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { open_project } from '#document/testing/open_project.ts';
import { warn_of_failure } from './coll_dialogs.ts';
import { editor_page } from './editor_page.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('./coll_dialogs.ts');

const rejoin = vi.fn();
const page = editor_page('7', {}, rejoin);
const asked = vi.mocked(warn_of_failure);

beforeEach(() => {
  vi.useFakeTimers();
  open_project();
  app_store.dispatch(action_set_project_state({ work_id: '7', is_coll_work: true }));
});

test('an open work connects again without being looked up, which may fail as well', () => {
  page.warn('upload');
  asked.mock.lastCall?.[1]();
  expect(rejoin).toHaveBeenCalledOnce();
});

test('who edits a work offline is not asked again, unless they open it anew', () => {
  page.warn('join');
  const [, edit_offline] = asked.mock.lastCall?.[2] ?? [];
  edit_offline?.();
  asked.mockClear();
  page.warn('join');
  expect(asked).not.toHaveBeenCalled();
  app_store.dispatch(action_set_project_state({ work_id: '8' }));
  page.warn('join');
  expect(asked).toHaveBeenCalledOnce();
});
