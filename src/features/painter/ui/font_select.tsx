import { useRef, useState, useSyncExternalStore } from 'react';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { is_online } from '#app/http/check_online.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { usePopup } from '#ui_kit/use_popup.ts';
import { isFontLoaded, loadFont } from '../fonts/load_font.ts';
import { fontOf, type PainterFont, painter_fonts } from '../fonts/painter_fonts.ts';
import { painter_text } from '../painter_text.ts';
import { showToast } from '../store/toasts.ts';
import { setSelectedItemsFontFamily } from '../tools/selection_commands.ts';
import { IconFont } from './icon_font.tsx';

/** Each font's title as an image, so that the menu fetches no font. `tools/font_previews.ts` makes them. */
const previews = import.meta.glob<string>('../fonts/previews/*.png', { eager: true, import: 'default' });

const readsChinese = () => ['zh', 'tw'].includes(get_language());
const titleOf = ({ title, latinTitle }: PainterFont) => (readsChinese() ? title : latinTitle);

function FontPreview({ font }: { font: PainterFont }) {
  const file = readsChinese() ? font.name : `${font.name}-latin`;
  return <img src={previews[`../fonts/previews/${file}.png`]} alt={titleOf(font)} draggable={false} />;
}

function followNetwork(onChange: () => void) {
  const listening = new AbortController();
  for (const name of ['online', 'offline']) window.addEventListener(name, onChange, { signal: listening.signal });
  return () => listening.abort();
}

/** The fonts lie beside the page. */
const canFetchFonts = () => is_online(location.href);

export function FontSelect({ texts }: { texts: paper.PointText[] }) {
  const current = texts[0] ? fontOf(texts[0]) : painter_fonts[0];
  const canDownload = useSyncExternalStore(followNetwork, canFetchFonts) || is_desktop_app();
  const [isOpen, setIsOpen] = useState(false);
  const [loading, setLoading] = useState<PainterFont[]>([]);
  const lastChosen = useRef<PainterFont>(undefined);
  const wrapper = usePopup(isOpen, () => setIsOpen(false));

  const choose = async (font: PainterFont) => {
    if (!canDownload && !isFontLoaded(font)) return void showToast(painter_text('painter/error/bad_network'));
    lastChosen.current = font;
    setLoading((fonts) => [...fonts, font]);
    try {
      await loadFont(font, texts.map(({ content }) => content).join(''));
      if (lastChosen.current === font) setSelectedItemsFontFamily(font);
    } catch {
      showToast(painter_text('painter/error/font_failed').replace('{font}', titleOf(font)));
    }
    setLoading((fonts) => fonts.filter((other) => other !== font));
  };
  return (
    <div ref={wrapper} className="painter-field">
      <label>
        {painter_text('font')}
        <button
          type="button"
          className="painter-input painter-choice painter-font"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          {current && <FontPreview font={current} />}
          <IconFont type="icon-dropdown" />
        </button>
      </label>
      {isOpen && (
        <div className="painter-popover painter-menu painter-fonts" role="menu">
          {painter_fonts.map((font) => (
            <button
              key={font.name}
              type="button"
              role="menuitemradio"
              aria-checked={font === current}
              aria-disabled={!canDownload && !isFontLoaded(font)}
              onClick={() => choose(font)}
            >
              <FontPreview font={font} />
              {font === current && <IconFont type="icon-check" />}
              {font !== current && !isFontLoaded(font) && (
                <span className={class_names('painter-download-mark', loading.includes(font) && 'painter-running')}>
                  <IconFont type="icon-cloud" />
                  <IconFont type="icon-arrow-down" />
                </span>
              )}
            </button>
          ))}
        </div>
      )}
    </div>
  );
}
