import { app_store } from '#app/store/app_store.ts';
import type { EffectTable } from '#document/store/project_doc_adapter.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_override_coll_user_states } from './coll_ui_conflict_state.ts';
import { reapply_coll_actor_state } from './stage_marks.ts';

/** At once, not as a queued task: a mark must not wait for somebody's image to load. */
export function mirror_user_states() {
  const states = project_doc_adapter.getDoc()?.extra?.user_state ?? {};
  if (states === app_store.get_state().coll_ui_conflict_state) return;
  app_store.dispatch(action_override_coll_user_states(states));
  reapply_coll_actor_state();
}

/** What co-editors have selected, and where they are. */
export const co_editor_effects: EffectTable = {
  pick: { 'extra/user_state/:uid': mirror_user_states },
  drop: {
    'extra/user_state/:uid': mirror_user_states,
    'extra/user_state/:uid/current_stage_actor': mirror_user_states,
  },
  edit: {},
};
