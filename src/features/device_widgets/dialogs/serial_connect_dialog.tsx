/** Nothing in the editor opens this dialog. Its only widget, the smart home, has `lvmi_connect_dialog.tsx`. */
import './connect_dialogs.css';
import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { is_link_service_ready, link_service_client } from '#features/phone_controller/link_service_client.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { device_widget_manager } from '../device_widget_manager.ts';
import {
  type DeviceWidgetState,
  set_connected,
  set_link_ready,
  set_path,
  set_port_list,
} from '../device_widget_state.ts';

const SCAN_DELAY = 1000;

const { dispatch } = app_store;
const invoke = (name: string) => void link_service_client.call(name.split('.')).catch(console.warn);

link_service_client.on('READY', () => dispatch(set_link_ready(true)));
link_service_client.on('DISCONNECT', () => dispatch(set_link_ready(false)));
link_service_client.on_notification('SERIALPORT_LIST', (ports: DeviceWidgetState['port_list']) =>
  dispatch(set_port_list(ports)),
);

async function connect(type: string, path: string) {
  await device_widget_manager.connect(type, path);
  dispatch(set_connected(true));
  dispatch(set_path(path));
}

async function disconnect(type: string) {
  await device_widget_manager.disconnect(type);
  dispatch(set_connected(false));
  dispatch(set_path(null));
  dispatch(set_port_list([]));
}

/** Connects a widget over a serial port. */
export function DeviceWidgetConnectDialog({ type: dialog_type }: { type: string }) {
  const text = useText();
  const { widget_type, link_ready, port_list, connected } = useAppSelector((state) => state.device_widget_state);
  useEffect(() => {
    link_service_client.start();
    void is_link_service_ready().then((is_ready) => dispatch(set_link_ready(is_ready)));
  }, []);
  useEffect(() => {
    if (!link_ready || connected) return;
    const timer = setTimeout(() => invoke('serialport.enableScan'), SCAN_DELAY);
    return () => {
      clearTimeout(timer);
      invoke('serialport.disableScan');
    };
  }, [link_ready, connected]);
  return (
    <DialogFrame
      class_name="widget-dialog"
      title={text('hardware/connect_dialog/connect_hardware')}
      close_btn={false}
      close_on_mask_click
      on_request_close={() => dispatch(close_dialog({ dialog_type }))}
    >
      {!connected && port_list.length === 0 && <p>{text('hardware/connect_dialog/no_device')}</p>}
      {port_list.map(({ path }) => (
        <p key={path} className="serial-port">
          {path}
          {!connected && (
            <ZuiButton size="sm" onClick={() => widget_type && connect(widget_type, path).catch(console.warn)}>
              连接
            </ZuiButton>
          )}
        </p>
      ))}
      {connected && (
        <ZuiButton onClick={() => widget_type && disconnect(widget_type).catch(console.warn)}>断开</ZuiButton>
      )}
    </DialogFrame>
  );
}
