import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { on_removal } from '#document/effects/follow_change.ts';
import { open_document } from '#document/open_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';
import { action_override_coll_user_states, action_set_coll_user_state } from './coll_ui_conflict_state.ts';

/** Until each co-editor's next move. */
const forget_all_states: EffectCallback = () =>
  queue_doc_task(() => {
    editor_parts.co_editing?.rebuild_conflict_map({});
    app_store.dispatch(action_override_coll_user_states({}));
  });

const state_set: EffectCallback = ({ path }) =>
  queue_doc_task(() => {
    const id = String(path[2]);
    const states = open_document().extra?.user_state ?? {};
    editor_parts.co_editing?.rebuild_conflict_map(states);
    if (states[id]) app_store.dispatch(action_set_coll_user_state({ id, state: states[id] }));
  });

/** What co-editors have selected, and where they are. */
export const co_editor_effects: EffectTable = {
  pick: { 'extra/user_state/:uid': on_removal(forget_all_states) },
  drop: {
    'extra/user_state': forget_all_states,
    'extra/user_state/:uid': state_set,
    'extra/user_state/:uid/current_stage_actor': () =>
      queue_doc_task(() => editor_parts.co_editing?.reapply_coll_actor_state()),
    'extra/user_state/:uid/current_workspace': () =>
      queue_doc_task(() => editor_parts.co_editing?.refresh_workspace_user_list()),
  },
  edit: {},
};
