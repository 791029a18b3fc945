import './loading_cover.css';
import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { useDialogKeys } from '#ui_kit/dialogs/dialog_keys.ts';
import { keep_tab_inside, useOwnFocus } from '#ui_kit/keep_focus.ts';
import { useText } from '#ui_kit/use_text.ts';
import { ThemedSpinner } from './themed_spinner.tsx';

/** Ms. A shorter wait shows nothing, but takes the presses. */
const PATIENCE = 1000;

/**
 * Covers the page while a part of the editor loads that the user has opened: it must not come over something that they
 * have begun meanwhile. They can also give it up.
 */
export function LoadingCover({ on_cancel }: { on_cancel: () => void }) {
  const [is_slow, set_slow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(set_slow, PATIENCE, true);
    return () => clearTimeout(timer);
  }, []);
  return is_slow ? <Cover on_cancel={on_cancel} /> : <div className="unseen-cover" />;
}

function Cover({ on_cancel }: { on_cancel: () => void }) {
  const text = useText();
  const card = useRef<HTMLDivElement>(null);
  useOwnFocus(card, true);
  useDialogKeys(card, true, { on_escape: on_cancel });
  return createPortal(
    <div className="loading-cover">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: keeps the Tab key */}
      <div ref={card} tabIndex={-1} onKeyDown={keep_tab_inside}>
        <ThemedSpinner size={40} theme_color={['0', 's2']} />
        <p role="status">{text('material_dialog/content/loading')}</p>
        <ZuiButton type="secondary" height={36} onClick={on_cancel}>
          {text('common/cancel')}
        </ZuiButton>
      </div>
    </div>,
    document.body,
  );
}
