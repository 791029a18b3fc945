import { app_store } from '#app/store/app_store.ts';
import { added_categories } from '#blocks/toolbox/added_categories.ts';
import { category_entries, type ToolboxCategoryKey } from '#blocks/toolbox/categories.ts';
import type { Category } from '#blocks/toolbox/category.ts';
import { lab_extensions } from '#blocks/toolbox/lab_cards.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { cloud_variables_of } from '#document/cloud_variable_records.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { workspaces_use_block_types } from '#document/references/block_data_references.ts';
import { Plyk } from '#plyk';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

/** What the removal of a category is called in reports. */
const reports: Partial<Record<ToolboxCategoryKey, string>> = {
  physics2: '物理',
  ai_game: 'GAMEAI',
  ai_lab: 'AI2.0',
  video: '视频',
  cloud_variable: '云变量',
  cloud_list: '云列表',
  advanced: '工具',
  camera: 'AR',
  fenn: '鹈鹕',
  cognitive: '认知',
  mobile_control: '虚拟手柄',
  arduino: 'Arduino',
  weeemake: 'ELF mini',
  microbit: 'Microbit',
};

/** The extension that the toolbox shows under that name. Retired ones may share it. */
const find_category = (name: string): [ToolboxCategoryKey, Category] | undefined =>
  category_entries.find(
    ([, { message, shown_by, is_retired }]) => shown_by && !is_retired && Plyk.Msg[message] === name,
  );

export function removal_report(category_name: string) {
  const [key] = find_category(category_name) ?? [];
  return key && reports[key] && `删除-积木盒-${reports[key]}`;
}

/** Whether the project keeps something that only the category can change. */
function has_data_of(key: ToolboxCategoryKey) {
  if (key === 'cloud_variable') return cloud_variables_of('public', 'private').length > 0;
  if (key === 'cloud_list') return cloud_variables_of('public_list').length > 0;
  return key === 'video' && Object.keys(app_store.get_state().theatre_state.videos).length > 0;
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
  if (has_data_of(key) || workspaces_use_block_types([], get_toolbox_manager().get_category_block_dict()[key]))
    return show_error_toast('toolbox_menu/cannot_delete_notice');
  const { shown_by } = category;
  const remove = () => project_doc_ops.toolbox.set_toolbox_state({ [shown_by]: false });
  const before_removal = lab_extensions.entries.get(shown_by)?.before_removal;
  if (before_removal) before_removal(remove);
  else remove();
}
