import './editor_blur.css';

/** The columns of the editor, behind whatever lies above them. */
const column_ids = ['tavlon_main_container', 'stage-container'];

function change_class_names(change: (names: string) => string) {
  const columns = column_ids.flatMap((id) => document.getElementById(id) ?? []);
  if (columns.length < column_ids.length) return;
  for (const column of columns) column.className = change(column.className);
}

/**
 * Blurs the editor until the matching `unblur_editor`. Each layer above the editor adds a mark of its own, written as
 * one more "blur" in the class text: a class list would keep only one of them.
 */
export const blur_editor = () => change_class_names((names) => `${names} blur`.trim());

export const unblur_editor = () => change_class_names((names) => names.replace(/(^|\s+)blur(?=\s|$)/, '').trim());
