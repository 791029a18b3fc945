import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { Plyk } from '#plyk';
import { category_entries } from './categories.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';

/** Switches on the extension that a block belongs to, if the project lacks it, and says so. */
export function show_extension_category_of(type: string) {
  const manager = get_toolbox_manager();
  const name = manager.get_extension_block_category_name(type);
  const [, category] = category_entries.find(([, { shown_by }]) => shown_by === name) ?? [];
  if (!category?.shown_by || manager.get_block_show_state()[category.shown_by]) return;
  const is_ai = name.startsWith('block_ai_');
  project_doc_ops.toolbox.set_toolbox_state(
    is_ai ? { block_ai_classification: true, block_ai_game: true } : { [name]: true },
  );
  app_store.dispatch(
    show_toast({
      content: 'blockly/search_panel/ex_category_automatically_added',
      content_value: { category: Plyk.Msg[is_ai ? 'ai' : category.message] ?? '' },
      type: 'success',
    }),
  );
}
