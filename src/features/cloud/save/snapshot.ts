import { app_store } from '#app/store/app_store.ts';
import { CollRole } from '#coll';
import { generate_tpx } from '#document/builders/generate_tpx.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { bring_timer_in_line } from '#files/save/export_save.ts';
import { get_save_mark, is_unchanged_since } from '#files/save/saved_mark.ts';
import { collect_save_resources } from './cloud_save_steps.ts';

/** The project as it is at this moment. What the user changes afterwards stays unsaved. */
export function take_snapshot(is_save_as?: boolean) {
  bring_timer_in_line();
  const tpx = generate_tpx(is_save_as);
  const { work_name: typed_name } = app_store.get_state().project_state;
  return { tpx, typed_name, mark: get_save_mark(), resources: collect_save_resources(tpx) };
}

export type Snapshot = ReturnType<typeof take_snapshot>;

/** The service may have given another name, and the user, too, meanwhile. Gives the mark of what was saved, under that name. */
export function take_over_name({ tpx: { project_name }, mark, typed_name }: Snapshot) {
  const is_unchanged = is_unchanged_since(mark);
  const { work_name, is_coll_work, role } = app_store.get_state().project_state;
  if (work_name === typed_name) {
    app_store.dispatch(action_set_project_state({ work_name: project_name }));
    // Of a shared work only the author gives the name, and the others learn of it here.
    const is_new = is_coll_work && role === CollRole.Author && open_document().project_name !== project_name;
    if (is_new) project_doc_ops.project.set_project_name(project_name);
  }
  return is_unchanged ? get_save_mark() : mark;
}
