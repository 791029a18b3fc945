import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { is_element_used_by_others } from './coll_conflict_map.ts';

const { Style } = CollElementType;
/** Stands in a user's record for the entity whose styles somebody else had open first. */
const CONFLICT = 'conflict';

/** One co-editor at a time has the styles of an entity open. Tells whether this user came second. */
export function useStyleConflict(open_entity_id: string | undefined) {
  const own = useAppSelector((state) => state.coll_ui_conflict_state[state.userinfo_state.user_id]?.[Style]);
  const is_known = own !== undefined;
  useEffect(() => {
    if (!is_known || !open_entity_id) return;
    const is_taken = is_element_used_by_others(open_entity_id, Style);
    project_doc_ops.user.set_user_state(Style, is_taken ? CONFLICT : open_entity_id);
    if (is_taken) app_store.dispatch(show_toast({ content: 'coll/style_conflict', type: 'notice' }));
    return () => project_doc_ops.user.set_user_state(Style, '');
  }, [is_known, open_entity_id]);
  return own === CONFLICT;
}
