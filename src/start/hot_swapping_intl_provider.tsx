import './page.css';
import { useCallback, useEffect, useState } from 'react';
import { RawIntlProvider } from 'react-intl';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { get_intl_messages, get_language, load_language_pack, set_language_code } from '#app/i18n/i18n_core.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { tell_language_change } from '#app/i18n/language_listeners.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { OverlayHost } from '#editor/frame/dialogs/overlay_host.tsx';
import { EditorMainContainer } from '#editor/frame/editor_main_container.tsx';
import { ErrorBoundary } from '#ui_kit/error_boundary.tsx';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { PageFailure } from './page_failure.tsx';
import { start_window } from './start_window.ts';

declare global {
  interface Window {
    /** Covers the whole editor, or uncovers it. */
    set_cover?: (is_shown: boolean) => void;
  }
}

function make_intl() {
  const intl = create_editor_intl(get_intl_messages());
  document.documentElement.lang = intl.locale;
  set_intl(intl);
  return intl;
}

const report_failure = (error: Error) => report_runtime_log('REACT_RENDER_ERROR', error);

/** The root of the page: gives every part its texts, and can exchange them while the editor runs. */
export function HotSwappingIntlProviderComponent() {
  const [intl, show_intl] = useState(make_intl);
  const [is_covered, set_cover] = useState(false);
  useEffect(() => {
    window.set_cover = set_cover;
  }, []);

  const set_language = useCallback(async (code: string) => {
    // Also the language shown is a choice: it calls off another one that is still loading.
    set_language_code(code);
    if (code === get_language()) return;
    try {
      await load_language_pack();
    } catch (error) {
      console.error(error);
      show_error_toast('bad_network_notice');
      return;
    }
    if (code !== get_language()) return; // another one has been chosen meanwhile
    show_intl(make_intl());
    await tell_language_change(code);
  }, []);

  return (
    <RawIntlProvider value={intl}>
      {is_covered && <div className="page-cover" />}
      <ErrorBoundary on_error={report_failure} fallback={<PageFailure />}>
        <EditorMainContainer set_language={set_language} on_start={() => start_window(set_language)} />
      </ErrorBoundary>
      {/* Apart, so that a failed editor can still ask and tell the user something. */}
      <ErrorBoundary on_error={report_failure} fallback={<PageFailure />}>
        <OverlayHost />
      </ErrorBoundary>
    </RawIntlProvider>
  );
}
