/** The status label at the top of a board's category, and its menu. */
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { status_button_xml } from '#blocks/toolbox/flyout_items.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { workspaces_use_block_types } from '#document/references/block_data_references.ts';
import { Plyk } from '#plyk';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { hardware_blocks } from './hardware_blocks.ts';
import type { HardwareDeviceInfo } from './hardware_device_table.ts';
import { disconnect_board, get_board_info, get_hardware_state } from './project_board.ts';

const STATUS_BUTTON = 'device_operate_button';

const { dispatch } = app_store;

export const open_connect_dialog = () => void dispatch(show_dialog({ dialog_type: 'connect_hardware' }));

function remove_board({ set_blocks }: HardwareDeviceInfo) {
  if (workspaces_use_block_types([], Object.keys(hardware_blocks)))
    dispatch(show_toast({ content: 'hardware/cannot_delete_notice', type: 'error' }));
  else project_doc_ops.toolbox.set_toolbox_state({ [set_blocks]: false });
}

function show_device_menu(board: HardwareDeviceInfo, { pageX: x, pageY: y }: MouseEvent) {
  const link = get_hardware_state().connected_device_name
    ? { text: 'hardware/unlink_device', on_click: disconnect_board }
    : { text: 'hardware/link_device', on_click: open_connect_dialog };
  const remove = { text: 'hardware/delete_device', on_click: () => remove_board(board) };
  dispatch(show_context_menu({ x, y, menu_items: [link, remove] }));
}

export function add_status_label(toolbox: Element) {
  const board = get_board_info();
  if (!board) return;
  const { connected_device_name: title } = get_hardware_state();
  const status = get_intl().formatMessage({ id: title ? 'hardware/already_link' : 'hardware/not_link' });
  const label = status_button_xml(
    { callback_key: STATUS_BUTTON, text: `${board.show_name}（${status}）`, title },
    Boolean(title),
  );
  Plyk.mainWorkspace?.register_button_callback(STATUS_BUTTON, (_button, event) => show_device_menu(board, event));
  toolbox.querySelector(`category[custom="${board.custom}"]`)?.prepend(Plyk.xml.text_to_dom(label));
}
