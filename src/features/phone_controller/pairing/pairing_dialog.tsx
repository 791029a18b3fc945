import './pairing_dialog.css';
import { useEffect, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { set_server_data } from '#app/store/common_state.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import type { HostData } from '#phone_protocol';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { QrCode } from '#ui_kit/qr_code.tsx';
import { DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { request_controller_host } from '../controller_client.ts';
import { link_service_installer_url } from '../link_service_client.ts';
import { start_mobile_control } from '../start_mobile_control.ts';
import { PairingStatus } from './pairing_status.tsx';
import { pairing_url } from './pairing_url.ts';

const REFRESH_INTERVAL = 120_000;
const TEXTS = 'dialog/mobile_control_dialog';

const on_request_close = () => app_store.dispatch(close_dialog({ dialog_type: 'mobile_control' }));
const on_download_maker = async () => open_url((await link_service_installer_url(get_client_config().env)) ?? '');

/** Asks for the computer's address, which is empty without a network. */
async function find_host() {
  const data = await request_controller_host();
  if (data) app_store.dispatch(set_server_data(data));
  return data?.ip;
}

function PairingCode(host: HostData) {
  const text = useText();
  const [new_time, set_new_time] = useState(Date.now);
  async function refresh_qrcode() {
    set_new_time(Date.now());
    if (await find_host())
      app_store.dispatch(show_toast({ content: `${TEXTS}/refresh_qrcode_success`, type: 'success' }));
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: another server has another address.
  useEffect(() => void find_host(), [host.port]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new code starts the timer over.
  useEffect(() => {
    const timer = setTimeout(refresh_qrcode, REFRESH_INTERVAL);
    return () => clearTimeout(timer);
  }, [new_time]);
  const has_network = host.ip !== '';
  return (
    <>
      <div className="pairing-code">
        {host.port &&
          (has_network ? (
            <QrCode text={pairing_url(host, new_time)} size={180} version={10} level="M" />
          ) : (
            <p role="alert">{text(`${TEXTS}/no_network`)}</p>
          ))}
        <button type="button" aria-label={text(`${TEXTS}/retry_connect`)} onClick={refresh_qrcode}>
          <Icon id="#iconicn-shuaxin" size={20} />
        </button>
      </div>
      {has_network && (
        <>
          <p>
            {text(`${TEXTS}/${host.wifi ? 'connected_wifi_tips' : 'connected_wired_tips'}`)}
            <b>{host.wifi || text(`${TEXTS}/wired`)}</b>
          </p>
          <p className="pairing-hint">{text(`${TEXTS}/mobile_go`)}</p>
        </>
      )}
    </>
  );
}

/** Why no phone can connect, and what helps. */
function obstacle() {
  // The desktop application is its own server.
  if (is_desktop_app() || get_client_config().uses_local_services) return ['no_services', 'no_services_tips'];
  return ['web_not_maker_tips', 'retry_tips'];
}

function NoServer() {
  const text = useText();
  const [reason, remedy] = obstacle();
  return (
    <>
      <p>{text(`${TEXTS}/${reason}`)}</p>
      <p className="pairing-hint">{text(`${TEXTS}/${remedy}`)}</p>
      <ZuiButton width={140} margin="24px 0" onClick={start_mobile_control}>
        {text(`${TEXTS}/retry_connect`)}
      </ZuiButton>
      {reason === 'web_not_maker_tips' && (
        <footer className="pairing-hint">
          {text(`${TEXTS}/maker_download_tips`)}
          <ZuiButton type="secondary" size="sm" onClick={on_download_maker}>
            {text(`${TEXTS}/download_btn`)}
          </ZuiButton>
        </footer>
      )}
    </>
  );
}

/** Pairs up to two phones. They stay connected when it closes. */
export function MobileControlDialogComponent() {
  const text = useText();
  const { mobile_list, web_not_maker, ...host } = useAppSelector(({ common_state }) => common_state.server_data);
  const has_phone = Object.keys(mobile_list).length > 0;
  const [opened_with_phone] = useState(has_phone);
  const [has_changed, set_has_changed] = useState(false);
  if (has_phone !== opened_with_phone && !has_changed) set_has_changed(true);
  const class_name = class_names(
    'pairing-dialog',
    has_phone ? 'with-phone' : 'without-phone',
    has_changed && 'changed',
  );
  return (
    <DialogFrame class_name={class_name} close_btn on_request_close={on_request_close}>
      {!web_not_maker && <PairingCode {...host} />}
      <PairingStatus mobile_list={mobile_list} is_broken={web_not_maker} />
      {web_not_maker ? (
        <NoServer />
      ) : (
        <div className="pairing-done">
          <ZuiButton width={140} onClick={on_request_close}>
            {text(`${TEXTS}/setting_btn`)}
          </ZuiButton>
        </div>
      )}
    </DialogFrame>
  );
}
