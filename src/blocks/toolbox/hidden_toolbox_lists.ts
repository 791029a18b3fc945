import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';

// What a teacher hides from the class: category keys and block types. A document that has long been co-edited may lack them.

export const get_hidden_categories = () => open_document().hidden_toolbox?.toolbox ?? [];
export const get_hidden_blocks = () => open_document().hidden_toolbox?.blocks ?? [];

const { set_hidden_toolbox } = project_doc_ops.toolbox;
export const set_hidden_categories = (keys: string[]) => set_hidden_toolbox(keys, get_hidden_blocks());
export const set_hidden_blocks = (types: string[]) => set_hidden_toolbox(get_hidden_categories(), types);
export const clear_hidden_lists = () => set_hidden_toolbox([], []);

/** The lists count in the teaching modes only. */
export const is_hiding = () => app_store.get_state().switch_mode_dialog_states.current_mode !== 'default';

export const is_hidden_category = (key: string) => is_hiding() && get_hidden_categories().includes(key);
