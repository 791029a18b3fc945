/** Only for `my_projects_dialog.tsx`, which nothing opens. Users share a work by `#features/publishing/share/`. */
import { createPortal } from 'react-dom';
import { get_client_config } from '#app/config/client_config.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { copy_text } from '#ui_kit/notices/copy_text.ts';
import { QrCode } from '#ui_kit/qr_code.tsx';
import { useText } from '#ui_kit/use_text.ts';

/** With the place of the click that asked. */
export type SharedWork = { id: string | number; x: number; y: number };

const SIDE = 230;

/** A bubble with the QR code of a work's player link. */
export function ShareQrTooltip({ id, x, y }: SharedWork) {
  const text = useText();
  const link = `${get_client_config().player}/new/${id}`;
  const [goes_left, goes_up] = [innerWidth - x < SIDE, innerHeight - y < SIDE];
  return createPortal(
    <div
      className={class_names('share-bubble', goes_left && 'to-left', goes_up && 'to-top')}
      style={{ left: x + 33 - (goes_left ? 300 : 0), top: y - 26 - (goes_up ? 170 : 0) }}
    >
      <QrCode text={link} size={123} version={4} level="L" />
      <span>- {text('project_dashboard/scan_text')} -</span>
      <button type="button" onClick={() => copy_text(link, 'project_dashboard/link_copied')}>
        {text('project_dashboard/copy_link')}
      </button>
    </div>,
    document.body,
  );
}
