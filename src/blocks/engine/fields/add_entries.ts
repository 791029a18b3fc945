/** Entries of menus that make something new: what they open, by their kind. */
import { create_registry } from '#app/registry.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { show_new_broadcast_dialog } from './new_broadcast_dialog.ts';

/** `take` puts what was made into the field. It may be called much later, or never. */
type Maker = (take: (value: string) => void) => void;

const ask_for =
  (type: 'variable' | 'list'): Maker =>
  (handle_confirmed_value) => {
    const current_entity_id = app_store.get_state().theatre_state.current_entity;
    app_store.dispatch(
      set_dialog_props({ add_variable_dialog_setting: { type, current_entity_id, handle_confirmed_value } }),
    );
    app_store.dispatch(show_dialog({ dialog_type: 'add_variable' }));
  };

/** By kind: the value "__add_list" is of the kind "list". An entry without a maker is not shown. */
export const add_entries = create_registry<Maker>('add entry');
add_entries.add({ broadcast: show_new_broadcast_dialog, variable: ask_for('variable'), list: ask_for('list') });

const MARK = '__add_';

export const is_add_entry = (value: string) => value.startsWith(MARK);
export const get_maker = (value: string) => add_entries.entries.get(value.slice(MARK.length));
/** Message id of what the entry says. */
export const add_entry_text = (value: string) => `widget/dropdown/add_${value.slice(MARK.length)}`;
