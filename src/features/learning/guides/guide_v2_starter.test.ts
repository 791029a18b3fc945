/*
 * Drives a guide's life with fake timers, a mocked project loader and a store that runs the real
 * `tutorial_state` reducer. The tests send the load and save events themselves and compare the
 * state that is left.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { app_events } from '#app/events/app_events.ts';
import { open_project } from '#files/load/open_project.ts';
import { type set_tutorial_state, tutorial_state } from '../tutorial_state.ts';
import { get_current_guide_id } from './current_guide.ts';
import { finish_guide, start_guide_v2 } from './guide_v2_starter.ts';

let state: ReturnType<typeof tutorial_state>;

// Loading succeeds unless a test overrides it.
vi.mock('#files/load/open_project.ts', () => ({ open_project: vi.fn(async () => true) }));
vi.mock('#app/reports/analytics.ts', () => ({ report_click() {} }));
vi.mock('#app/config/client_config.ts', () => ({ get_client_config: () => ({ tv_path: './' }) }));
vi.mock('#app/store/app_store.ts', () => ({
  app_store: {
    dispatch(action: ReturnType<typeof set_tutorial_state>) {
      state = tutorial_state(state, action);
    },
  },
}));

beforeEach(() => {
  state = {};
  vi.useFakeTimers();
});
afterEach(() => {
  // Leaves a guide that is still open, as its id, timer and listeners would outlive the test. The
  // fake clock must still be in place to clear a fake timer.
  app_events.emit('load_tpx_success');
  vi.useRealTimers();
});

// A plain object would find an inherited 'constructor'; the map does not.
test.each(['7', '0', 'constructor'])('%s is no guide', async (id) => {
  expect(await start_guide_v2(id)).toBe(false);
  expect(state).toEqual({});
});

test('no guide runs over the project that replaces a failed one', async () => {
  vi.mocked(open_project).mockResolvedValueOnce(false);
  await start_guide_v2('1');
  app_events.emit('load_tpx_success');
  expect([state, get_current_guide_id()]).toEqual([{}, undefined]);
});

test.each([
  [15, undefined, { show_save_tip: true }],
  [15, 'auto', {}],
  [15, 'save_btn', { show_save_success_tip: true }],
  [14, 'save_btn', { show_save_success_tip: true }],
])('%i s after the run, a save by %s leaves %o', async (seconds, entry, tips) => {
  await start_guide_v2('1');
  finish_guide();
  vi.advanceTimersByTime(seconds * 1000);
  if (entry) app_events.emit('save_success', entry);
  // After a save at 14 s the reminder had one second to go; running the timers out proves that it
  // was cleared.
  vi.runAllTimers();
  // `toEqual` treats keys set to undefined as absent.
  expect(state).toEqual(tips);
});

test('another project hears nothing of the guide', async () => {
  await start_guide_v2('1');
  finish_guide();
  app_events.emit('load_tpx_success');
  vi.runAllTimers();
  app_events.emit('save_success', 'save_btn');
  expect([state, get_current_guide_id()]).toEqual([{}, undefined]);
});
