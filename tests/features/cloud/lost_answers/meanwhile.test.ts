/*
 * Tests what happens when something else comes between a failed save and its retry: a save by the
 * clock, one from another window, a server that keeps failing, or the deletion of the work. The
 * scenarios come from `unreliable_network.ts`, and the tests steer it through the fields of the
 * shared `network` object. A test that sets a fault there clears it again, since the next one uses
 * the same object.
 */
import './without_a_page.ts';
import { AxiosError, type AxiosResponse } from 'axios';
import { expect, test } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { keep_deleted_work } from '#features/cloud/save/store_version.ts';
import {
  by_user,
  type Deliver,
  type Fault,
  faults,
  type Kind,
  kind_of,
  kinds,
  network,
  prepare,
  read_works,
  rename,
  retry,
  save_first,
  shown_toasts,
  user,
} from './unreliable_network.ts';

const { dispatch, get_state } = app_store;

/** Which of the requests makes the work, or a version of it. */
async function find_store(kind: Kind) {
  // Runs the save once without faults to learn the number. It holds as long as the next save sends
  // the same requests in the same order.
  await save_first(kind);
  return network.sent.findIndex((path) => path.endsWith('/r2/work'));
}

test('a copy without an answer is made once, though the clock saves the original meanwhile', async () => {
  const copy = kind_of('a copy');
  // The argument is worked out first, in a scenario of its own; `save_first` then starts afresh
  // with a new user, so the trial leaves no works in the final list.
  await save_first(copy, { request: await find_store(copy), fault: 'loses its answer' });
  // Stores the original as 'second' while the copy, also 'second' on the server, is still without
  // an answer.
  await save_to_cloud({ is_timed_task: true });
  expect(get_state().dialog_state.display.save_fail).toBe(true);
  rename('third');
  // The dialog still holds the settings of the copy, so 'third' goes to the copy and the original
  // stays at 'second'.
  await retry();
  expect(await read_works()).toEqual([
    ['New project-Copy', 'third'],
    ['New project', 'second'],
  ]);
});

test.each<Fault | undefined>([undefined, 'is lost', 'loses its answer'])(
  'the user hears of another window that has saved the work; the request that takes its place: %s',
  async (fault) => {
    const request = await find_store(kind_of('a known work'));
    const work_id = Number(get_state().project_state.work_id);
    // Stored for the same work behind the back of the open project. The content has no actors, so
    // reading it as the newest version would throw.
    await user.save_work({ work_id, name: 'New project', work_url: await user.upload('{}') });
    rename('third');
    // Numbers must count from the coming save, as they did in `find_store`.
    network.sent = [];
    network.planned = fault && { request, fault };
    await save_to_cloud();
    network.planned = undefined;
    // Without a fault the first save has to succeed by itself.
    if (fault) await retry();
    expect(shown_toasts()).toContain('save_snackbar/saved_elsewhere');
    expect(await read_works()).toEqual([['New project', 'third']]);
  },
);

const bad_gateway = () =>
  new AxiosError('', 'ERR_BAD_RESPONSE', undefined, undefined, { status: 502 } as AxiosResponse);

test.each(kinds)(
  '%s is saved once in the end, though the server fails over its first version each time',
  async (_, kind) => {
    for (const is_stored of [true, false]) {
      await prepare(kind);
      const on_their_way: Deliver[] = [];
      // No `url` is given, so the first version sent fixes it, and that version fails as often as
      // it is repeated.
      network.version_fault = {
        async happens(deliver) {
          if (is_stored) await deliver();
          else on_their_way.push(deliver);
          throw bad_gateway();
        },
      };
      expect(await save_to_cloud(kind.request)).toBeUndefined();
      // Runs with the fault still set; it is lifted only after the retry.
      await retry();
      network.version_fault = undefined;
      // The versions held back arrive last and must neither add a work nor replace the newest
      // state.
      for (const deliver of on_their_way) await deliver();
      expect(shown_toasts()).toEqual(['project/save_success']);
      const saved = (await read_works()).map(([, actor]) => actor);
      expect(saved).toEqual(kind.works.map(([, actor = 'second']) => actor));
    }
  },
);

test.each([
  ['before it has arrived', false, false],
  ['before its answer has', true, false],
  ['before that of the clock has arrived, which comes again', false, true],
  ['before the answer to that of the clock, which comes again', true, true],
])('a shared work that is deleted during a save, %s, goes on as a new one', async (_, has_arrived, by_clock) => {
  await save_first(kind_of('a known work'));
  const { work_id } = get_state().project_state;
  await user.request('POST', `/coll/tavlon/${work_id}`);
  dispatch(action_set_project_state({ is_coll_work: true }));
  rename('third');
  if (by_clock) {
    // Loses the version of the timed save, so that the save by the user follows a failed one.
    network.version_fault = { happens: faults['is lost'] };
    await save_to_cloud({ is_timed_task: true });
  }
  // A new object without a `url`, so it strikes the next version even if that is the one the clock
  // tried to send.
  network.version_fault = {
    async happens(deliver) {
      network.version_fault = undefined;
      // Either the version is stored and then the work deleted, or the work is deleted first and
      // the version sent to it afterwards.
      const answer = has_arrived && (await deliver());
      await user.request('DELETE', `/tavlon/common/work/${work_id}/temporarily`);
      if (has_arrived) keep_deleted_work();
      return answer || deliver();
    },
  };
  const saved = await save_to_cloud(by_user);
  const { project_state } = get_state();
  expect(saved?.work_id).toBe(project_state.work_id);
  expect(project_state.work_id).not.toBe(work_id);
  expect(project_state.is_coll_work).toBe(false);
  expect(shown_toasts()).toEqual(expect.arrayContaining(['save_snackbar/work_deleted', 'project/save_success']));
  // The user is to hear of the deletion, not of another window.
  expect(shown_toasts()).not.toContain('save_snackbar/saved_elsewhere');
  expect(await read_works()).toEqual([['New project', 'third']]);
});
