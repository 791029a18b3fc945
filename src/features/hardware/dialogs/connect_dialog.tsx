/*
 * Shows each step of connecting the project's board, from the port list to success or an error.
 * `useConnection` owns the state and the ports, and this component derives the layout, the icon,
 * the tips and the buttons from them. The only state kept here is the name of the chosen port. A
 * micro:bit that needs calibration replaces the steps with the calibration panel in the same
 * frame.
 */
import './hardware_dialogs.css';
import { useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import computer from '../images/computer.svg';
import { get_board_info } from '../project_board.ts';
import { CompassCalibrationPanel } from './compass_calibration_panel.tsx';
import { download_hardware_assistant, download_usb_driver, has_downloads, offers_usb_driver } from './downloads.ts';
import { type ConnectStatusIcon, StatusSign } from './status_sign.tsx';
import { useClosingAfter } from './use_closing_after.ts';
import { type DialogState, dialog_status, useConnection } from './use_connection.ts';

const SUCCESS_TIME = 2000;

/**
 * The order matters: installing and the micro:bit check are both of the "processing" kind, yet get
 * signs of their own. During the check the board is already connected, hence the success sign.
 * What is left shows an error or the plain USB sign.
 */
function icon_of(state: DialogState): ConnectStatusIcon {
  if (state === 'install_firmware') return 'download';
  if (state === 'connect_success' || state === 'microbit_checking') return 'success';
  return dialog_status[state] === 'error' ? 'error' : 'usb';
}

/** Connects the project's board to a serial port. */
export function ConnectHardwareDialogComponent({ type: dialog_type }: { type: string }) {
  const translate = useText();
  const text = (name: string) => translate(`hardware/connect_dialog/${name}`);
  const { state, ports, uncalibrated, connect, retry } = useConnection();
  // Only the name is kept, since each scan result replaces the list of ports. The port itself is
  // looked up again on each render.
  const [chosen_name, choose] = useState('');
  const close = () => app_store.dispatch(close_dialog({ dialog_type }));
  // An uncalibrated micro:bit stays in "microbit_checking", so this timer does not run under the
  // calibration panel, which closes the dialog itself.
  useClosingAfter(state === 'connect_success', SUCCESS_TIME, close);

  const board = get_board_info();
  const kind = dialog_status[state];
  const icon = icon_of(state);
  // When the chosen port drops out of the list, this becomes undefined: the select falls back to
  // its hidden first option and the connect button is disabled. If a port of that name comes back,
  // it is chosen again.
  const chosen = kind === 'select' ? ports.find(({ comName }) => comName === chosen_name) : undefined;
  // Tips keep the select and the connect button on screen, though disabled, so the layout stays
  // the same when a scan switches between tips and a list of ports.
  const is_choosing = kind === 'select' || kind === 'tips';
  // An assistant that hangs, or a compass that is never calibrated, would otherwise keep the user waiting for ever.
  const can_close = kind !== 'processing' || state === 'waiting' || uncalibrated !== undefined;
  // True for a missing and for an outdated assistant. With "no_device" the assistant works and
  // only a board is lacking, so that tip is a warning with no download button.
  const lacks_assistant = kind === 'tips' && state !== 'no_device';

  // Without downloads, a missing assistant can only be started again, so its tip has a key of its
  // own. The others follow the state, as "no_device" gives "no_device_tips". The result is shown
  // only for the "tips" kind.
  const tips = state === 'no_hardware_assistant' && !has_downloads() ? 'restart_tips' : `${state}_tips`;

  const steps = (
    <>
      <div className={class_names('board-tips', kind === 'tips' && (lacks_assistant ? 'error' : 'warning'))}>
        {kind === 'tips' && <span role="status">{text(tips)}</span>}
        {lacks_assistant && has_downloads() && (
          <ZuiButton type="secondary" size="sm" onClick={download_hardware_assistant}>
            {text('download')}
          </ZuiButton>
        )}
      </div>
      <div className={class_names('board-link', kind)}>
        <img src={computer} alt="" />
        <StatusSign icon={icon} />
        <img src={board?.img} alt={board?.show_name} />
      </div>
      {is_choosing ? (
        <select
          aria-label={text('select_device')}
          disabled={kind === 'tips'}
          value={chosen?.comName ?? ''}
          onChange={({ target }) => choose(target.value)}
          // Escape closes the open list, not the dialog.
          onKeyDown={(event) =>
            event.key === 'Escape' && event.target !== event.currentTarget && event.stopPropagation()
          }
        >
          <option value="" hidden>
            {lacks_assistant ? '' : text(state)}
          </option>
          {ports.map(({ comName }) => (
            <option key={comName}>{comName}</option>
          ))}
        </select>
      ) : (
        <p className={kind} role="status">
          {icon === 'success' ? `${board?.show_name} ${text(state)}` : text(state)}
        </p>
      )}
      <footer>
        {kind === 'error' && <DialogActions action={{ label: text('retry'), on_click: retry }} />}
        {is_choosing && (
          <DialogActions
            action={{ label: text('connect'), disable: !chosen, on_click: () => chosen && connect(chosen) }}
          />
        )}
        {is_choosing && offers_usb_driver() && (
          <ZuiButton
            type="transparent"
            size="custom"
            wrapClassName="usb-driver"
            tooltip={text('usb_driver_hover')}
            onClick={download_usb_driver}
          >
            <StatusSign icon="download" />
          </ZuiButton>
        )}
      </footer>
    </>
  );
  // The title and the content both switch on `uncalibrated`, and the closing button follows
  // `can_close`, which is true as soon as calibration begins.
  return (
    <DialogFrame
      class_name="board-dialog"
      title={uncalibrated ? translate('hardware/compass_calibration/title') : text('connect_hardware')}
      close_btn={can_close}
      on_request_close={close}
    >
      {uncalibrated ? <CompassCalibrationPanel device={uncalibrated} on_request_close={close} /> : steps}
    </DialogFrame>
  );
}
