/** Entries of menus that make something new: what they open, by their kind. */
import { app_store } from '#app/store/app_store.ts';
import { show_new_broadcast_dialog } from '#document/broadcasts/new_broadcast_dialog.ts';
import { set_dialog_props, show_dialog } from '#editor/frame/dialogs/dialog_state.ts';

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

const makers = new Map<string, Maker>([
  ['broadcast', show_new_broadcast_dialog],
  ['variable', ask_for('variable')],
  ['list', ask_for('list')],
]);

/** For parts that load later: sounds, music, videos, cloud variables, models. Without a maker an entry is not shown. */
export function register_add_entry(kind: string, maker: Maker) {
  makers.set(kind, maker);
}

const MARK = '__add_';

export const is_add_entry = (value: string) => value.startsWith(MARK);
export const get_maker = (value: string) => makers.get(value.slice(MARK.length));
/** Message id of what the entry says. */
export const add_entry_text = (value: string) => `widget/dropdown/add_${value.slice(MARK.length)}`;
