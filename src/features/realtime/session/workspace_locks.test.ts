import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { set_theatre_state } from '#document/theatre/theatre_actions.ts';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { watch_workspace_locks } from './workspace_locks.ts';

vi.mock('#blocks/engine/workspace/workspace_panel.ts');
vi.mock('#blocks/engine/workspace/workspace_ot_adapter.ts', () => ({
  get_shown_entity: () => app_store.get_state().theatre_state.current_entity,
}));

const release = vi.fn();
let locks: ReturnType<typeof watch_workspace_locks>;
const select = (current_entity: string) => app_store.dispatch(set_theatre_state({ current_entity }));
const edit_of = (id: string) => [['theatre', 'actors', id, 'block_data_json', 'blocks', 'a', { r: true }]];

beforeEach(() => {
  vi.useFakeTimers();
  release.mockClear();
  app_store.dispatch(action_set_user_info_state({ user_id: '7' }));
  select('own');
  locks = watch_workspace_locks(release);
  locks.claim(edit_of('own'));
  locks.apply_lock_list([
    { type: 'ws', id: 'own', user_id: '7' },
    { type: 'ws', id: 'held', user_id: 8 },
    { type: 'other', id: 'free', user_id: 8 },
  ]);
});
afterEach(() => {
  locks.stop();
  vi.useRealTimers();
});

test('going to another actor gives the scripts back, and locks those that a co-editor holds', () => {
  select('held');
  expect(release).toHaveBeenCalledExactlyOnceWith('own');
  expect(workspace_panel.lock_workspace_block).toHaveBeenLastCalledWith(true, '8');
  select('free');
  expect(workspace_panel.lock_workspace_block).toHaveBeenLastCalledWith(false, '');
});

test('a lock is given back a minute after the last change of blocks', () => {
  for (const _ of [1, 2]) {
    expect(locks.claim(edit_of('own'))).toBe('own');
    vi.advanceTimersByTime(59_000);
  }
  expect(release).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(release).toHaveBeenCalledExactlyOnceWith('own');
});

test('a lock that comes long after the last change of blocks is given back at once', () => {
  locks.claim(edit_of('own'));
  locks.apply_lock_list([]);
  vi.advanceTimersByTime(60_000);
  locks.apply_lock_list([{ type: 'ws', id: 'own', user_id: '7' }]);
  expect(release).toHaveBeenCalledExactlyOnceWith('own');
});

test('references are rewritten without a lock, also in the scripts shown while a co-editor holds them', () => {
  expect(locks.claim(edit_of('free'))).toBeUndefined();
  select('held');
  expect(locks.claim(edit_of('held'))).toBeUndefined();
});
