import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { users_on } from './coll_conflict_map.ts';

const { Style } = CollElementType;
/** Stands in a user's record for the entity whose styles somebody else had open first. */
const CONFLICT = 'conflict';

/**
 * One co-editor at a time has the styles of an entity open. Tells whether this user came second, and waits until the other
 * has left.
 */
export function useStyleConflict(open_entity_id = '') {
  const user_id = useAppSelector((state) => state.userinfo_state.user_id);
  const own = useAppSelector((state) => state.coll_ui_conflict_state[user_id]?.[Style]);
  const is_known = own !== undefined;
  // Of two who open them at the same moment, everybody sees the same one first.
  const is_taken = useAppSelector((state) => (users_on(open_entity_id, Style, state)[0] ?? user_id) !== user_id);
  useEffect(() => {
    if (!is_known) return;
    project_doc_ops.user.set_user_state(Style, is_taken ? CONFLICT : open_entity_id);
    if (is_taken) app_store.dispatch(show_toast({ content: 'coll/style_conflict', type: 'notice' }));
  }, [is_known, open_entity_id, is_taken]);
  useEffect(() => () => project_doc_ops.user.set_user_state(Style, ''), []);
  return own === CONFLICT;
}
