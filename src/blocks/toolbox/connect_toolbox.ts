import { connect_editor_parts } from '#document/editor_parts.ts';
import { subscribe_flyout_defaults } from './flyout_defaults.ts';
import { is_category_selected, refresh_category_if_open, refresh_toolbox_selection } from './toolbox_builder.ts';
import { refresh_search } from './toolbox_column.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';

/** Hands the toolbox to the document and to the shared flows, once. */
export function connect_toolbox() {
  const manager = get_toolbox_manager();
  connect_editor_parts({
    toolbox: {
      get_toolbox_state_from_entity: (entities, mode) => manager.get_toolbox_state_from_entity(entities, mode),
      is_hardware_toolbox: manager.is_hardware_toolbox,
      refresh_category_if_open,
      refresh_search,
      is_category_selected,
    },
    refresh_toolbox_selection,
  });
  subscribe_flyout_defaults();
}
