import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';

/** Actor id -> the co-editors who are on it. */
export function co_editors_by_actor(): Map<string, string[]> {
  const users = Object.entries(project_doc_adapter.getDoc()?.extra?.user_state ?? {});
  const actors = new Map<string, string[]>();
  for (const [user_id, state] of users) {
    const actor_id = state[CollElementType.StageActor];
    if (actor_id) actors.set(actor_id, [...(actors.get(actor_id) ?? []), user_id]);
  }
  return actors;
}

/** Tells co-editors which actor this user is on; the empty text for none. */
export const tell_own_actor = (actor_id: string) =>
  project_doc_ops.user_movement_op.user_editing_current_stage_item(CollElementType.StageActor, actor_id);
