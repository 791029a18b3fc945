/*
 * Builds the toolbox category of the project's device widget and handles the status button at its
 * top. The category is assembled as XML text from the button and the groups of blocks, then
 * appended to the toolbox. A click on the button opens a menu that offers to authorize or to
 * cancel, depending on the connected flag in the store, which also decides the button's text.
 */
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { escape_xml } from '#app/utils/texts.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { status_button_xml } from '#blocks/toolbox/flyout_items.ts';
import { Plyk } from '#plyk';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { device_widget_manager } from './device_widget_manager.ts';
import { set_connected } from './device_widget_state.ts';
import { type WidgetBlockSpec, type WidgetInfo, widget_block_type } from './widget_info.ts';
import { widget_registry } from './widget_registry.ts';

/**
 * Links the button in the flyout to the callback registered on the workspace; both must use the
 * same key.
 */
const STATUS_BUTTON = 'showDeviceConnectDialog';

const { dispatch } = app_store;
export const get_device_widget_state = () => app_store.get_state().device_widget_state;

export const open_connect_dialog = () => void dispatch(show_dialog({ dialog_type: 'lvmi_connect' }));

/**
 * The message and the new state wait for the disconnection, so neither comes if that fails.
 */
async function cancel_authorization(type: string) {
  await device_widget_manager.disconnect(type);
  dispatch(show_toast({ content: 'device_widget/lvmi_layout_menu_cancel_message', type: 'success' }));
  dispatch(set_connected(false));
}

/**
 * Reads the state at the click, so the offer is right even if the connection has changed since the
 * button was drawn.
 */
function show_status_menu(type: string, { pageX: x, pageY: y }: MouseEvent) {
  const item = get_device_widget_state().connected
    ? { text: 'device_widget/lvmi_layout_menu_cancel_authorization', on_click: () => void cancel_authorization(type) }
    : { text: 'device_widget/lvmi_layout_menu_authorization', on_click: open_connect_dialog };
  dispatch(show_context_menu({ x, y, menu_items: [item] }));
}

/**
 * A block without XML in the map adds nothing, since join turns undefined into an empty text. The
 * separator goes between groups, not after the last.
 */
export function build_widget_blocks_xml({ type, groups }: WidgetInfo, between_groups = '') {
  const block_xml = get_block_xml_map();
  const xml_of = ({ key }: WidgetBlockSpec) => block_xml.get(widget_block_type(type, key));
  return groups.map((group) => group.map(xml_of).join('')).join(between_groups);
}

function status_xml() {
  const { connected } = get_device_widget_state();
  const text = get_intl().formatMessage({ id: `device_widget/lvmi_${connected ? '' : 'un'}authorized` });
  return status_button_xml({ callback_key: STATUS_BUTTON, text }, connected);
}

/** The project's widget is the toolbox's last category. */
export function add_widget_category(toolbox: Element) {
  // A project whose widget type is unset or not registered gets no category.
  const info = widget_registry.entries.get(get_device_widget_state().widget_type ?? '')?.info;
  if (!info) return;
  const { type, title, icon } = info;
  // Registered again with each toolbox, so that the callback knows the current widget's type.
  Plyk.mainWorkspace?.register_button_callback(STATUS_BUTTON, (_button, event) => show_status_menu(type, event));
  const blocks = build_widget_blocks_xml(info, '<sep gap="30"/>');
  // The markup ends up inside an XML attribute, where its quotes and angle brackets would break
  // the parsing.
  const icon_html = escape_xml(`<img class="icon" src="${icon}" alt=""/>`);
  const head = `<category name="${type}" custom="${type}" text="${title}" icon_html="${icon_html}">`;
  toolbox.append(Plyk.xml.text_to_dom(`${head}${status_xml()}${blocks}</category>`));
}
