import { createPortal } from 'react-dom';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { QrCode } from '#ui_kit/qr_code.tsx';
import { useText } from '#ui_kit/use_text.ts';

/** With the place of the click that asked. */
export type SharedWork = { id: string | number; x: number; y: number };

const SIDE = 230;

/** A bubble with the QR code of a work's player link. */
export function ShareQrTooltip({ id, x, y }: SharedWork) {
  const text = useText();
  const link = `${get_client_config().player}/new/${id}`;
  const copy = () =>
    navigator.clipboard
      .writeText(link)
      .then(
        () => app_store.dispatch(show_toast({ content: 'project_dashboard/link_copied', type: 'success' })),
        console.warn,
      );
  const [goes_left, goes_up] = [innerWidth - x < SIDE, innerHeight - y < SIDE];
  return createPortal(
    <div
      className={class_names('share-bubble', goes_left && 'to-left', goes_up && 'to-top')}
      style={{ left: x + 33 - (goes_left ? 300 : 0), top: y - 26 - (goes_up ? 170 : 0) }}
    >
      <QrCode text={link} size={123} version={4} level="L" />
      <span>- {text('project_dashboard/scan_text')} -</span>
      <button type="button" onClick={copy}>
        {text('project_dashboard/copy_link')}
      </button>
    </div>,
    document.body,
  );
}
