import { connect_editor_parts } from '#document/editor_parts.ts';
import { provide_saved_parts } from '#document/saved_parts.ts';
import { subscribe_flyout_defaults } from './flyout_defaults.ts';
import { get_hidden_blocks, get_hidden_categories } from './hidden_toolbox_lists.ts';
import {
  hide_toolbox_chaff,
  is_category_selected,
  is_flyout_auto_close_setting_on,
  refresh_category_if_open,
  refresh_toolbox,
  refresh_toolbox_selection,
  select_category_by_key,
} from './toolbox_builder.ts';
import { refresh_search } from './toolbox_column.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';

/** Hands the toolbox to the document and to the shared flows, once. */
export function connect_toolbox() {
  const manager = get_toolbox_manager();
  connect_editor_parts({
    toolbox: {
      set_show_state: (name, value) => manager.set_show_state(name, value),
      get_toolbox_state_from_entity: (entities, mode) => manager.get_toolbox_state_from_entity(entities, mode),
      is_hardware_toolbox: manager.is_hardware_toolbox,
      is_flyout_auto_close_setting_on,
      refresh_toolbox,
      refresh_category_if_open,
      refresh_search,
      hide_chaff: hide_toolbox_chaff,
      select_category_by_key,
      is_category_selected,
    },
    refresh_toolbox_selection,
  });
  provide_saved_parts({
    toolbox_order: manager.get_old_toolbox_order,
    last_toolbox_order: manager.get_toolbox_order,
    hidden_toolbox: () => ({ toolbox: get_hidden_categories(), blocks: get_hidden_blocks() }),
  });
  subscribe_flyout_defaults();
}
