import { list_names } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { Plyk } from '#plyk';
import { list_categories } from './categories.ts';
import type { Category } from './category.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';

/** The categories of these block types that the project could have and lacks. */
function find_missing_categories(types: string[]): Category[] {
  const manager = get_toolbox_manager();
  const switches = manager.get_block_show_state();
  const is_on = ({ shown_by }: Category) => !shown_by || switches[shown_by];
  const own_blocks = manager.get_category_block_dict();
  const all = list_categories();
  const has_board = all.some(([, category]) => category.is_board && is_on(category));
  const { is_coll_work } = app_store.get_state().project_state;
  return all
    .filter(([key, category]) => !is_on(category) && types.some((type) => own_blocks[key]?.includes(type)))
    .map(([, category]) => category)
    .filter(({ is_board, not_shareable }) => !(is_board && has_board) && !(not_shareable && is_coll_work));
}

/** Switches on the extensions that blocks belong to, as far as the project lacks them, and says so. */
export function show_extension_categories_of(types: string[]) {
  const missing = find_missing_categories(types);
  if (missing.length === 0) return;
  const switches = missing.flatMap(({ shown_by, family }) => family?.switches ?? shown_by ?? []);
  project_doc_ops.toolbox.set_toolbox_state(Object.fromEntries(switches.map((name) => [name, true])));
  // Retired ones are loaded, but the toolbox does not offer them.
  const offered = missing.filter(({ is_retired, family }) => family || !is_retired);
  const names = new Set(offered.map(({ message, family }) => Plyk.Msg[family?.message ?? message] ?? ''));
  if (names.size === 0) return;
  app_store.dispatch(
    show_toast({
      content: 'blockly/search_panel/ex_category_automatically_added',
      content_value: { category: list_names([...names]) },
      type: 'success',
    }),
  );
}

export const show_extension_category_of = (type: string) => show_extension_categories_of([type]);
