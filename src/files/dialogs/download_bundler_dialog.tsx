/** Nothing in the editor opens this dialog. Users make an application with `#features/publishing/convert/`. */
import './file_dialogs.css';
import { useDispatch } from 'react-redux';
import { get_client_config } from '#app/config/client_config.ts';
import { is_mac, is_windows_xp } from '#app/device/device_detect.ts';
import { check_online } from '#app/http/check_online.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import image from '#ui_kit/mascot/velmora_cheer.svg';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

function installer_url() {
  const { cdn_path, version, xp, win32 } = get_client_config().bundler;
  return `${cdn_path}${version}/${is_windows_xp() ? xp : win32}`;
}

/** Offers the program that makes an application for Windows of a project. */
export function DownloadBundlerDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const translate = useText();
  const text = (name: string) => translate(`tpx_bundler/${name}`);
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const download = async () => {
    if (await check_online(true)) {
      open_url(installer_url());
      close();
    } else dispatch(show_toast({ content: 'tpx_bundler/network_error', type: 'error' }));
  };
  return (
    <DialogFrame image={<img src={image} alt="" />} title={text('title')} close_btn on_request_close={close}>
      <p>{text('sub_title')}</p>
      <p>
        <strong>{text('exe')}</strong> {text('exe_description')}
      </p>
      <p>{text('not_supported')}</p>
      {is_mac() && <p className="file-dialog-warning">{text('warning')}</p>}
      <DialogActions
        back={{ label: text('cancel'), on_click: close }}
        action={{ label: text('short_download'), data_report: '档转坊-下载', on_click: download }}
      />
    </DialogFrame>
  );
}
