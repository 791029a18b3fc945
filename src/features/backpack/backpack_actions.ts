import { create_action } from '#app/store/actions.ts';
import type { BackpackGroup } from './backpack_state.ts';

export const BACKPACKTYPE = { MINE: 0, TEAM: 1 } as const;

/** `is_modified`: characters were taken out of what the user typed. */
export type LegalName = { name: string; is_modified: boolean };

/** Puts an actor of the open project into a backpack. */
export const action_send_save_backpack_request = create_action<{
  entity_id: string;
  type: (typeof BACKPACKTYPE)[keyof typeof BACKPACKTYPE];
}>('save/backpack_requset');

export const action_fetch_groups = create_action('backpack/action_fetch_groups');
export const action_add_group = create_action<LegalName>('backpack/action_add_group');
export const action_rename_group = create_action<LegalName & { group_id: string }>('backpack/action_rename_group');
export const action_delete_group = create_action<{ group_id: string }>('backpack/action_delete_group');

/** Fetches the next page. */
export const action_fetch_materials = create_action<{ group_id: string }>('backpack/action_fetch_materials');
export const action_rename_material = create_action<LegalName & { material_id: string }>(
  'backpack/action_rename_material',
);
export const action_delete_material = create_action<{ material_id: string }>('backpack/action_delete_material');
/** `cb` runs once the server has moved the material. */
export const action_set_material_group = create_action<{ group: BackpackGroup; material_id: string; cb?(): void }>(
  'backpack/action_set_material_group',
);
