import type { JSONOpList } from 'ot-json1';
import { app_store } from '#app/store/app_store.ts';
import { get_shown_entity } from '#blocks/engine/workspace/workspace_ot_adapter.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { type LockEntry, LockType, workspace_of } from '#coll';
import { LockState } from '#document/collaboration_terms.ts';
import { get_workspace_lock_state, is_held_by_other } from '#document/entities/workspace_lock.ts';
import { action_lock_workspace } from '../workspace_lock_state.ts';

/** Ms after the last change of blocks. */
const AUTO_UNLOCK = 60_000;

/** Whom the workspace names as the holder of the scripts shown. */
let shown_holder = '';

function show_holder(is_new_workspace = false) {
  const { lock_state, user_id } = get_workspace_lock_state(app_store.get_state().theatre_state.current_entity);
  const holder = lock_state === LockState.OtherUser ? user_id : '';
  if (holder === shown_holder && !(is_new_workspace && holder)) return;
  shown_holder = holder;
  workspace_panel.lock_workspace_block(holder !== '', holder);
}

// Its toolbox is built after the listeners have run.
workspace_panel.on_inject(() => queueMicrotask(() => show_holder(true)));

const is_own = (entity_id: string) => get_workspace_lock_state(entity_id).lock_state === LockState.MySelf;

/** Mirrors the service's locks, blocks the workspace while a co-editor holds it, and gives the user's own back. */
export function watch_workspace_locks(release: (entity_id: string) => void) {
  const current_entity = () => app_store.get_state().theatre_state.current_entity;
  let entity_id = current_entity();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function release_all_but(kept?: string) {
    for (const id of Object.keys(app_store.get_state().workspace_lock_state))
      if (id !== kept && is_own(id)) release(id);
  }

  const unsubscribe = app_store.subscribe(() => {
    if (entity_id === current_entity()) return;
    entity_id = current_entity();
    release_all_but(entity_id);
    show_holder();
  });

  function apply_lock_list(list: LockEntry[]) {
    const held = list.filter(({ type }) => type === LockType.WorkSpace);
    const locks = Object.fromEntries(
      held.map(({ id, user_id }) => [id, { user_id: Number(user_id), workspace_id: id }]),
    );
    // Every message brings the list, and nearly always the same.
    if (JSON.stringify(locks) !== JSON.stringify(app_store.get_state().workspace_lock_state))
      app_store.dispatch(action_lock_workspace(locks));
    // One may have been granted after the user went on, or long after the last change.
    release_all_but(timer && entity_id);
    show_holder();
  }

  return {
    apply_lock_list,
    is_own,
    /**
     * The lock that local operations need. What reaches into other scripts than those being edited, such as the fields
     * that named a deleted sound, takes no lock and heeds none.
     */
    claim(ops: JSONOpList[]) {
      const shown = get_shown_entity();
      if (is_held_by_other(shown) || !ops.some((op) => workspace_of(op) === shown)) return undefined;
      clearTimeout(timer);
      timer = setTimeout(() => {
        timer = undefined;
        release_all_but();
      }, AUTO_UNLOCK);
      return shown;
    },
    stop() {
      unsubscribe();
      clearTimeout(timer);
      apply_lock_list([]);
    },
  };
}
