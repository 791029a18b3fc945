import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { users_on } from './coll_conflict_map.ts';
import { useNickname } from './user_avatar.tsx';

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
  const first = useAppSelector((state) => users_on(open_entity_id, Style, state)[0] ?? user_id);
  const is_taken = first !== user_id;
  const person = useNickname(first);
  useEffect(() => {
    if (!is_known) return;
    project_doc_ops.user.set_user_state(Style, is_taken ? CONFLICT : open_entity_id);
    if (!is_taken) return;
    const tip = { tip: 'coll/style_conflict/person', content_value: { person } };
    app_store.dispatch(show_toast({ content: 'coll/style_conflict', ...tip, type: 'notice' }));
  }, [is_known, open_entity_id, is_taken, person]);
  useEffect(() => () => project_doc_ops.user.set_user_state(Style, ''), []);
  return own === CONFLICT;
}
