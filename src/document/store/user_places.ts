import type { CollUserState } from '../project_document.ts';

/** Element id -> the co-editors whose state names it under that key. */
export function users_by_element(user_states: Record<string, CollUserState>, key: string): Record<string, string[]> {
  const users: Record<string, string[]> = {};
  for (const [user_id, state] of Object.entries(user_states)) {
    const element = state[key];
    if (typeof element !== 'string' || !element) continue;
    users[element] ??= [];
    users[element].push(user_id);
  }
  return users;
}
