import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { Plyk } from '#plyk';
import { list_categories } from './categories.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';

/** Switches on the extension that a block belongs to, if the project lacks it, and says so. */
export function show_extension_category_of(type: string) {
  const manager = get_toolbox_manager();
  const name = manager.get_extension_block_category_name(type);
  const [, category] = list_categories().find(([, { shown_by }]) => shown_by === name) ?? [];
  if (!category?.shown_by || manager.get_block_show_state()[category.shown_by]) return;
  const { message, switches } = category.family ?? { message: category.message, switches: [category.shown_by] };
  project_doc_ops.toolbox.set_toolbox_state(Object.fromEntries(switches.map((one) => [one, true])));
  app_store.dispatch(
    show_toast({
      content: 'blockly/search_panel/ex_category_automatically_added',
      content_value: { category: Plyk.Msg[message] ?? '' },
      type: 'success',
    }),
  );
}
