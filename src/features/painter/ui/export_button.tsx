import { useState } from 'react';
import { get_intl } from '#app/i18n/intl.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { ThemedSpinner } from '#ui_kit/progress/themed_spinner.tsx';
import { usePopup } from '#ui_kit/use_popup.ts';
import { downloadImage } from '../flows/downloads.ts';
import { buildResult } from '../flows/session.ts';
import type { PainterData } from '../painter_data.ts';
import { painter_text } from '../painter_text.ts';
import { hideLoading, showLoading } from '../store/notice_slice.ts';
import { dispatch, usePainter } from '../store/painter_store.ts';
import { type ExportImageType, setPaperExportType } from '../store/paper_slice.ts';
import { showToast } from '../store/toasts.ts';
import { IconButton, IconFont } from './icon_font.tsx';

const EXPORT_TYPES: ExportImageType[] = ['PNG', 'SVG', 'GIF'];

type ExportButtonProps = { data: PainterData; onExport: (result: Promise<PainterData>) => Promise<void> };

export function ExportButton({ data, onExport }: ExportButtonProps) {
  const selectedType = usePainter((state) => state.paper.exportType);
  const isLoading = usePainter((state) => state.notices.loadingState !== undefined);
  const [isChoosing, setIsChoosing] = useState(false);
  const [isDownloading, setIsDownloading] = useState(false);
  const area = usePopup(isChoosing, () => setIsChoosing(false));

  const chooseType = (type: ExportImageType) => {
    dispatch(setPaperExportType(type));
    setIsChoosing(false);
  };
  const download = async () => {
    setIsDownloading(true);
    await downloadImage(data.name).catch((error) => {
      console.error(error);
      showToast(painter_text('painter/error/bad_network'));
    });
    setIsDownloading(false);
  };
  const confirm = async () => {
    if (isLoading) return;
    const { formatMessage } = get_intl();
    const toast = formatMessage({ id: 'wait_for_saving' });
    dispatch(showLoading({ content: formatMessage({ id: 'header/saving' }), toast, delay: 1000 }));
    await onExport(buildResult(data));
    dispatch(hideLoading());
  };
  return (
    <div className="painter-export">
      <div id="painter-export-img" ref={area} className="painter-field">
        <button
          type="button"
          className="painter-input painter-choice"
          data-aria-label={isChoosing ? undefined : painter_text('downloadImage')}
          aria-expanded={isChoosing}
          onClick={() => setIsChoosing(!isChoosing)}
        >
          {selectedType}
          <IconFont type="icon-dropdown" />
        </button>
        {isChoosing && (
          <div className="painter-popover painter-menu" role="menu">
            {EXPORT_TYPES.map((type) => (
              <button
                key={type}
                type="button"
                role="menuitemradio"
                aria-checked={type === selectedType}
                onClick={() => chooseType(type)}
              >
                {type}
              </button>
            ))}
          </div>
        )}
        {isDownloading ? (
          <span className="painter-button">
            <ThemedSpinner size={20} theme_color={['0', 's2']} />
          </span>
        ) : (
          <IconButton iconType="icon-download" label="downloadImage" report="画板-完成次数" onClick={download} />
        )}
      </div>
      <ZuiButton className="painter-confirm" dataReport="画板-完成次数" onClick={confirm}>
        {painter_text('confirmToExport')}
      </ZuiButton>
    </div>
  );
}
