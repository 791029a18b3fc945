import './mobile_control_widget.css';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import type { EMobile } from '#phone_protocol';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { PHONES, PhoneImage } from './phones.tsx';

async function pair() {
  await (await import('./start_mobile_control.ts')).start_mobile_control();
  app_store.dispatch(show_dialog({ dialog_type: 'mobile_control' }));
}

const disconnect = async (device: EMobile) => (await import('./controller_client.ts')).force_disconnect_phone(device);

/** Above the category's blocks: which phones are connected. */
export function MobileControlWidget() {
  const text = useText();
  const mobile_list = useAppSelector(({ common_state }) => common_state.server_data.mobile_list);
  return (
    <ul className="phone-widget">
      {PHONES.map(({ device, label, color }) => {
        const is_connected = device in mobile_list;
        const status = text(`mobile_control/connected_status/${is_connected ? '' : 'un'}connected`, { mobile: label });
        return (
          <li key={device} data-connected={is_connected}>
            <PhoneImage color={color} width={32} />
            <span>{status}</span>
            <button type="button" aria-label={status} onClick={() => (is_connected ? disconnect(device) : pair())}>
              <Icon id={is_connected ? '#iconicn_disconnect' : '#iconicn_connect'} size={20} />
            </button>
          </li>
        );
      })}
    </ul>
  );
}
