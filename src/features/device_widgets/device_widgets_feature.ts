import { app_store } from '#app/store/app_store.ts';
import { on_action } from '#app/store/on_action.ts';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { added_categories } from '#blocks/toolbox/added_categories.ts';
import { lab_hardware_items } from '#blocks/toolbox/lab_cards.ts';
import { add_toolbox_step, refresh_toolbox } from '#blocks/toolbox/toolbox_builder.ts';
import { scroll_toolbox_to_bottom } from '#blocks/toolbox/toolbox_column.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { provide_saved_parts } from '#document/saved_parts.ts';
import { is_history_preview } from '#features/cloud/history/history_page_bridge.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { widget_functions } from './device_widget_manager.ts';
import { set_connected, set_widget_type } from './device_widget_state.ts';
import smart_home from './lvmi/images/smart_home.svg';
import { lvmi_help } from './lvmi/lvmi_help.ts';
import { lvmi_info } from './lvmi/lvmi_info.ts';
import { register_widget_menus, widget_blocks } from './widget_blocks.ts';
import {
  add_widget_category,
  build_widget_blocks_xml,
  get_device_widget_state,
  open_connect_dialog,
} from './widget_category.ts';
import { type WidgetEntry, widget_registry } from './widget_registry.ts';

function choose_widget(type: string | null) {
  app_store.dispatch(set_widget_type(type));
  // The type of a widget that this editor lacks is only kept, to be saved again.
  if (type && widget_registry.entries.has(type) && !is_history_preview()) open_connect_dialog();
}

/** Its blocks are always defined, so that a project's scripts load whether or not the devices can be reached. */
function add_widget(entry: WidgetEntry) {
  const { info, card, help } = entry;
  const { type } = info;
  const blocks = widget_blocks(info);
  widget_registry.add({ [type]: entry });
  block_definitions.add(blocks);
  function_groups.add({ [type]: (parts) => widget_functions(parts, info) });
  added_converters.add({ [type]: async () => (await import('./widget_converters.ts')).widget_converters(info) });
  added_categories.add({ [info.title]: { blocks: Object.keys(blocks), remove: () => choose_widget(null) } });
  flyout_help_texts.add(help);
  lab_hardware_items.add({
    [type]: {
      ...card,
      preview_xml: () => build_widget_blocks_xml(info),
      is_added: ({ device_widget_state }) => device_widget_state.widget_type === type,
      add() {
        choose_widget(type);
        scroll_toolbox_to_bottom();
      },
    },
  });
}

function device_widget_saga() {
  const refresh = () => refresh_toolbox('', false);
  on_action(set_widget_type, refresh);
  on_action(set_connected, refresh);
}

function open({ device_widget_type }: ProjectDocument) {
  if (device_widget_type || get_device_widget_state().widget_type) choose_widget(device_widget_type || null);
}

export function install_device_widgets() {
  register_widget_menus();
  add_widget({
    info: lvmi_info,
    card: { image: smart_home, help_url: 'grzwpx', report_label: 'lvmi' },
    help: lvmi_help,
    create: async (on_event) => new (await import('./lvmi/lvmi_widget.ts')).LvmiWidget(on_event),
  });
  add_toolbox_step(add_widget_category);
  project_hooks.add({ device_widgets: { open } });
  provide_saved_parts('device_widgets', { device_widget_type: () => get_device_widget_state().widget_type });
  device_widget_saga();
  dialogs.add({
    lvmi_connect: { load: async () => (await import('./dialogs/lvmi_connect_dialog.tsx')).LvmiConnnectDialog },
    device_widget_connect: {
      load: async () => (await import('./dialogs/serial_connect_dialog.tsx')).DeviceWidgetConnectDialog,
    },
  });
}
