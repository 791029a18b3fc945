// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { tell_save_failure, tell_save_success } from './save_failures.ts';

test('timed saves that fail leave one notice, which goes with the next save that does not', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const notices = () => app_store.get_state().snackbar_state.snackbars.map(({ content }) => content);
  for (const _ of [1, 2]) tell_save_failure(new Error('no network'), { is_timed_task: true });
  expect(notices()).toEqual(['save_snackbar/timed_auto_save_fail']);
  tell_save_success({});
  app_store.dispatch(action_set_project_state({ is_coll_work: true }));
  tell_save_failure(new Error('no network'), { is_timed_task: true });
  expect(notices()).toEqual([]);
});
