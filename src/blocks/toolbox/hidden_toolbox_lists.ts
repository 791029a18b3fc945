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
