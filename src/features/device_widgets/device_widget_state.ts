import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

export type DeviceWidgetState = {
  /** The project's widget; it has one at most. */
  widget_type: string | null;
  /** Whether the widget is connected and authorized. A connection that drops by itself leaves it as it is. */
  connected: boolean;
  /** The link service, its serial ports, and the one that the widget is connected to. */
  link_ready: boolean;
  port_list: { path: string }[];
  path: string | null;
};

const setter = <Key extends keyof DeviceWidgetState>(key: Key) =>
  create_action<DeviceWidgetState[Key]>(`tavlon/device-widget/SET_${key.toUpperCase()}`);

export const set_widget_type = setter('widget_type');
export const set_connected = setter('connected');
export const set_link_ready = setter('link_ready');
export const set_port_list = setter('port_list');
export const set_path = setter('path');

const initial: DeviceWidgetState = {
  widget_type: null,
  connected: false,
  link_ready: false,
  port_list: [],
  path: null,
};

export const device_widget_state = create_reducer(initial, (on) => {
  on(set_widget_type, (state, widget_type) => assign_state(state, { widget_type }));
  on(set_connected, (state, connected) => assign_state(state, { connected }));
  on(set_link_ready, (state, link_ready) => assign_state(state, { link_ready }));
  on(set_port_list, (state, port_list) => assign_state(state, { port_list }));
  on(set_path, (state, path) => assign_state(state, { path }));
});
