import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { action_set_user_info_state } from '#cloud/userinfo_state.ts';
import { action_lock_workspace } from '#realtime/workspace_lock_state.ts';
import { connect_editor_parts, type EditorParts } from '../editor_parts.ts';
import { action_set_project_state } from '../project_state.ts';
import { set_theatre_state } from '../theatre/theatre_actions.ts';
import { update_workspace_lock_for } from './workspace_lock.ts';

test('going to another actor gives the scripts back, and locks those that a co-editor holds', () => {
  const release = vi.fn();
  const lock_workspace_block = vi.fn();
  connect_editor_parts({
    workspace_lock: { release },
    workspace_panel: { lock_workspace_block },
  } as never as EditorParts);
  app_store.dispatch(action_set_user_info_state({ user_id: '7' }));
  app_store.dispatch(action_set_project_state({ is_coll_work: true }));
  app_store.dispatch(set_theatre_state({ current_entity: 'own' }));
  app_store.dispatch(
    action_lock_workspace({ own: { user_id: 7, workspace_id: 'own' }, held: { user_id: 8, workspace_id: 'held' } }),
  );
  update_workspace_lock_for('held');
  expect(release).toHaveBeenCalledExactlyOnceWith('own');
  expect(lock_workspace_block).toHaveBeenLastCalledWith(true, '8');
  update_workspace_lock_for('free');
  expect(lock_workspace_block).toHaveBeenLastCalledWith(false, '');
});
