/*
 * Starts a compass test on the board when it appears and shows how the test ends. The promise of
 * the test moves the state once, from calibrating to success or failure. Success closes the dialog
 * by itself after a short pause, while failure stays until the user closes it.
 */
import { useEffect, useState } from 'react';
import { DialogActions } from '#ui_kit/dialogs/dialog_actions.tsx';
import { useText } from '#ui_kit/use_text.ts';
import microbit from '../images/microbit.svg';
import type { MicrobitSerialPort } from '../microbit/microbit_serial_port.ts';
import { StatusSign } from './status_sign.tsx';
import { useClosingAfter } from './use_closing_after.ts';

const SUCCESS_TIME = 1000;

type Props = { device: MicrobitSerialPort; on_request_close(): void };

/** Waits while the user tilts the board. */
export function CompassCalibrationPanel({ device, on_request_close }: Props) {
  const translate = useText();
  // Each state's name is also a text key under this path and a class of the picture, so renaming a
  // state means renaming those too.
  const text = (name: string) => translate(`hardware/compass_calibration/${name}`);
  const [state, set_state] = useState<'calibrating' | 'successful_calibration' | 'calibration_failed'>('calibrating');
  useEffect(() => {
    // No time limit is passed here, unlike the quick check in `useConnection`, as tilting the
    // board takes the user as long as it takes.
    device.testCompass().then(
      () => set_state('successful_calibration'),
      () => set_state('calibration_failed'),
    );
  }, [device]);
  useClosingAfter(state === 'successful_calibration', SUCCESS_TIME, on_request_close);
  return (
    <>
      <div className={`board-compass ${state}`}>
        <img src={microbit} alt="" />
        {state !== 'calibrating' && <StatusSign icon={state === 'calibration_failed' ? 'error' : 'success'} />}
      </div>
      <p role="status">{text(state)}</p>
      <footer>
        {state === 'calibrating' && <small>{text('calibrating_line_two')}</small>}
        {state === 'calibration_failed' && (
          <DialogActions action={{ label: text('close'), on_click: on_request_close }} />
        )}
      </footer>
    </>
  );
}
