import { app_store } from '#app/store/app_store.ts';

/** What a teacher hides from the class: category keys and block types. They travel with the project. */
let categories: string[] = [];
let blocks: string[] = [];

export const get_hidden_categories = () => categories;
export const get_hidden_blocks = () => blocks;

export function set_hidden_categories(keys: string[]) {
  categories = keys;
}

export function set_hidden_blocks(types: string[]) {
  blocks = types;
}

export function clear_hidden_lists() {
  categories = [];
  blocks = [];
}

/** The lists count in the teaching modes only. */
export const is_hiding = () => app_store.get_state().switch_mode_dialog_states.current_mode !== 'default';

export const is_hidden_category = (key: string) => is_hiding() && categories.includes(key);
