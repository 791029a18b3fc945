import { on_language_change } from '#app/i18n/language_listeners.ts';
import { app_store } from '#app/store/app_store.ts';
import { apply_ops, set, value_at } from '#document/edit/doc_ops.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { has_open_project } from '#files/load/load_failure.ts';
import { get_save_mark, has_unsaved_changes, set_saved_mark } from '#files/save/saved_mark.ts';

const FIELDS = { scenes: ['name', 'screen_name'], actors: ['name'], styles: ['name'] } as const;

/** What the new project's parts are called in the current language, by their paths in the document. */
function new_names() {
  const { project_name, theatre } = get_new_project_tpx();
  const names = Object.entries(FIELDS).flatMap(([kind, fields]) =>
    Object.entries(theatre[kind as keyof typeof FIELDS]).flatMap(([id, record]) =>
      fields.map((field) => ({ path: ['theatre', kind, id, field], name: record[field as 'name'] })),
    ),
  );
  return { project_name, names };
}

/** Until something is changed in it, the project that the editor opens by itself speaks the user's language. */
export function translate_new_project() {
  let before = new_names();
  on_language_change(() => {
    const old = before;
    before = new_names();
    const { work_id, work_name } = app_store.get_state().project_state;
    if (work_id || work_name !== old.project_name || !has_open_project() || has_unsaved_changes()) return;
    if (old.names.some(({ path, name }) => value_at(path) !== name)) return;
    apply_ops(...before.names.map(({ path, name }) => set(path, name)));
    app_store.dispatch(action_set_project_state({ work_name: before.project_name }));
    set_saved_mark(get_save_mark());
  });
}
