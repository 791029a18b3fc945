import { app_store, type RootState } from '#app/store/app_store.ts';
import type { CollElementType } from '#document/collaboration_terms.ts';
import type { UserStates } from './coll_ui_conflict_state.ts';

/** `no_conflict`: this user alone, or no collaboration. `conflict`: this user and others. */
type ConflictState = 'no_conflict' | 'conflict' | 'others' | 'none';

/** Kind of element -> element id -> the users on it. */
type ConflictMap = Map<string, Map<string, string[]>>;

const maps = new WeakMap<UserStates, ConflictMap>();

function build_conflict_map(states: UserStates) {
  const map: ConflictMap = new Map();
  for (const [user_id, state] of Object.entries(states))
    for (const [type, id] of Object.entries(state)) {
      const elements = map.get(type) ?? new Map<string, string[]>();
      if (id) map.set(type, elements.set(id, [...(elements.get(id) ?? []), user_id]));
    }
  maps.set(states, map);
  return map;
}

/** Nobody while the work is not connected. */
export function users_on(id: string, type: CollElementType, state: RootState = app_store.get_state()) {
  if (!state.project_state.is_coll_work_connected) return [];
  const states = state.coll_ui_conflict_state;
  return (maps.get(states) ?? build_conflict_map(states)).get(type)?.get(id) ?? [];
}

export function get_conflict_state(id: string, type: CollElementType, state = app_store.get_state()): ConflictState {
  if (!state.project_state.is_coll_work_connected) return 'no_conflict';
  const users = users_on(id, type, state);
  if (users.includes(state.userinfo_state.user_id)) return users.length > 1 ? 'conflict' : 'no_conflict';
  return users.length > 0 ? 'others' : 'none';
}

export const is_element_used_by_others = (id: string, type: CollElementType) =>
  ['conflict', 'others'].includes(get_conflict_state(id, type));
