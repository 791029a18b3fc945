import { added_categories } from '#blocks/toolbox/added_categories.ts';
import { list_categories } from '#blocks/toolbox/categories.ts';
import type { Category } from '#blocks/toolbox/category.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { workspaces_use_block_types } from '#document/references/block_data_references.ts';
import { Plyk } from '#plyk';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

/** The extension that the toolbox shows under that name. Retired ones may share it. */
const find_category = (name: string): [string, Category] | undefined =>
  list_categories().find(
    ([, { message, shown_by, is_retired }]) => shown_by && !is_retired && Plyk.Msg[message] === name,
  );

function are_used(categories: string[]) {
  const blocks = get_toolbox_manager().get_category_block_dict();
  const types = categories.flatMap((key) => blocks[key] ?? []);
  return workspaces_use_block_types([], types);
}

/** Only one board can be connected: it stays for the blocks of all of them. */
const list_boards = () => list_categories().flatMap(([key, { is_board }]) => (is_board ? key : []));

export function removal_report(category_name: string) {
  const [, category] = find_category(category_name) ?? [];
  const name = category?.removal_report ?? category?.report;
  return name && `删除-积木盒-${name}`;
}

/** Takes an extension out of the toolbox, unless the project still uses it. */
export function remove_category(category_name: string) {
  const added = added_categories.entries.get(category_name);
  if (added)
    return workspaces_use_block_types([], added.blocks)
      ? show_error_toast('toolbox_menu/cannot_delete_notice')
      : added.remove();
  const [key, category] = find_category(category_name) ?? [];
  if (!key || !category?.shown_by) return;
  const { shown_by } = category;
  const { has_data, before_removal } = lab_extension_items.entries.get(shown_by) ?? {};
  if (has_data?.() || are_used([key])) return show_error_toast('toolbox_menu/cannot_delete_notice');
  if (category.is_board && are_used(list_boards())) return show_error_toast('hardware/cannot_delete_notice');
  const remove = () => project_doc_ops.toolbox.set_toolbox_state({ [shown_by]: false });
  if (before_removal) before_removal(remove);
  else remove();
}
