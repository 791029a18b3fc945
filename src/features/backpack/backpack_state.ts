import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

export const LoadStatus = { LOADED: 0, LOADING: 1, ALL_LOADED: 2 } as const;
export type LoadStatus = (typeof LoadStatus)[keyof typeof LoadStatus];

export type BackpackGroup = {
  id: string;
  name: string;
  /** The one group that takes every new material. It is neither renamed nor deleted. */
  is_default: boolean;
  created_at: number;
  content_updated_at: number;
};

export type BackpackMaterial = {
  id: string;
  name: string;
  preview_url: string;
  /** Where the package of the actor lies. */
  resource_url: string;
  group_id: string;
};

type BackpackState = {
  groups: BackpackGroup[];
  /** Of the selected group, as far as its pages have been fetched. */
  materials: BackpackMaterial[];
  /** In the order in which they were ticked; they may come from several groups. */
  selected_materials: BackpackMaterial[];
  selected_group_id: string;
  /** The page to fetch next, from 1 on. */
  page: number;
  load_status: LoadStatus;
  /** A material has left the list: the last page is fetched once more. */
  fetch_current_page?: boolean;
  /** How many page requests in a row have failed. */
  failed_pages: number;
};

export const action_set_groups = create_action<BackpackGroup[]>('backpack/action_set_groups');
export const action_set_materials = create_action<BackpackMaterial[]>('backpack/action_set_materials');
export const action_set_material_name = create_action<{ id: string; name: string }>(
  'backpack/action_set_material_name',
);
export const action_set_loading_status = create_action<LoadStatus>('backpack/action_set_loading_status');
export const action_set_next_page = create_action<number>('backpack/action_set_next_page');
export const action_page_failed = create_action('backpack/action_page_failed');
export const action_set_fetch_current_page = create_action<boolean>('backpack/action_set_fetch_current_page');
export const action_set_selected_materials = create_action<BackpackMaterial[]>(
  'backpack/action_set_selected_materials',
);
export const action_set_selected_group_id = create_action<string>('backpack/action_set_selected_group_id');
export const action_clear_backpack_state = create_action('backpack/action_clear_backpack_state');
export const action_clear_selected_materials = create_action('backpack/action_clear_selected_materials');

const unloaded = {
  materials: [],
  page: 1,
  load_status: LoadStatus.LOADING,
  fetch_current_page: false,
  failed_pages: 0,
};
const initial: BackpackState = { ...unloaded, groups: [], selected_materials: [], selected_group_id: '' };

export const backpack_state = create_reducer(initial, (on) => {
  on(action_set_groups, (state, groups) => assign_state(state, { groups }));
  on(action_set_materials, (state, materials) => assign_state(state, { materials }));
  on(action_set_material_name, (state, { id, name }) => {
    const at = state.materials.findIndex((material) => material.id === id);
    return assign_state(state, { materials: state.materials.map((one, i) => (i === at ? { ...one, name } : one)) });
  });
  on(action_set_loading_status, (state, load_status) => assign_state(state, { load_status }));
  on(action_set_next_page, (state, page) => assign_state(state, { page, failed_pages: 0 }));
  on(action_page_failed, (state) => ({
    ...state,
    load_status: LoadStatus.LOADED,
    failed_pages: state.failed_pages + 1,
  }));
  on(action_set_fetch_current_page, (state, fetch_current_page) => assign_state(state, { fetch_current_page }));
  on(action_set_selected_materials, (state, selected_materials) => assign_state(state, { selected_materials }));
  on(action_set_selected_group_id, (state, selected_group_id) =>
    selected_group_id === state.selected_group_id ? state : { ...state, ...unloaded, selected_group_id },
  );
  on(action_clear_backpack_state, () => initial);
  on(action_clear_selected_materials, (state) => assign_state(state, { selected_materials: [] }));
});
