import './qr_code_dialog.css';
import { toBlob } from 'html-to-image';
import { useRef } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { download_file } from '#app/utils/files.ts';
import cheering from '#ui_kit/mascot/velmora_cheer.svg';
import { QrCode } from '#ui_kit/qr_code.tsx';
import { DialogFrame, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { copy_link } from './copy_link.ts';

/** A poster with the QR code that opens the work's compiled copy on a phone. */
export function QrCodeDialogComponent({ type: dialog_type }: { type: string }) {
  const text = useText();
  const { work_name, tpxc_url } = useAppSelector((state) => state.project_state);
  const nickname = useAppSelector((state) => state.userinfo_state.nickname);
  const poster = useRef<HTMLDivElement>(null);
  const link = `${get_client_config().player}/new/preview?tpxc_url=${tpxc_url}`;

  async function download() {
    // Embedding the page's fonts would fetch every one of them.
    const image = poster.current && (await toBlob(poster.current, { pixelRatio: 2, skipFonts: true }));
    if (image) download_file(`${work_name}.png`, image);
  }

  return (
    <DialogFrame
      class_name="qr-code-dialog"
      close_btn
      on_request_close={() => app_store.dispatch(close_dialog({ dialog_type }))}
    >
      <div ref={poster} className="qr-poster">
        <h2>·{work_name}·</h2>
        <p>{nickname}</p>
        {/* The player expects the second question mark. */}
        <QrCode text={`${link}?origin=tavlon_qrcode`} size={260} version={10} level="M" />
        <div className="qr-tips">
          <img src={cheering} height={72} alt="" />
          {text('qrcode_share/tip-1')}
          <br />
          {text('qrcode_share/tip-2')}
        </div>
      </div>
      <footer>
        <LegacyButton
          type="primary-outline"
          width="100%"
          height={36}
          data_report="手机预览-生成海报"
          on_click={() => download().catch(console.warn)}
        >
          {text('qrcode_share/post')}
        </LegacyButton>
        <LegacyButton
          type="primary"
          width="100%"
          height={36}
          data_report="手机预览-复制链接"
          on_click={() => copy_link(link)}
        >
          {text('qrcode_share/link')}
        </LegacyButton>
      </footer>
    </DialogFrame>
  );
}
