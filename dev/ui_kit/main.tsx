import '#start/store.ts';
import '#ui_kit/page_look.ts';
import './kit_page.css';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { RawIntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import {
  get_intl_messages,
  get_language,
  init_language,
  language_codes,
  load_language_pack,
  set_language_code,
} from '#app/i18n/i18n_core.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { set_theme } from '#app/store/common_state.ts';
import { adjust_hsb } from '#app/themes/hsb.ts';
import { type ColorTheme, THEMES } from '#app/themes/themes.ts';
import { install_editor } from '#editor/editor_feature.tsx';
import { OverlayHost } from '#editor/frame/dialogs/overlay_host.tsx';
import { install_files } from '#files/files_feature.ts';
import { apply_color_theme } from '#ui_kit/themes/color_theme.ts';
import { useText } from '#ui_kit/use_text.ts';
import { write_held_states } from './held_state.tsx';
import { IconSheet } from './icon_sheet.tsx';
import { LivePieces } from './live_pieces.tsx';
import { NoticeSamples } from './notice_samples.tsx';
import { StateTable } from './state_table.tsx';

function load_intl() {
  const intl = create_editor_intl(get_intl_messages());
  document.documentElement.lang = intl.locale;
  set_intl(intl);
  return intl;
}

function KitPage() {
  const [intl, set_page_intl] = useState(load_intl);
  const theme = useAppSelector((state) => state.common_state.theme);
  const choose_theme = (chosen: ColorTheme) => {
    apply_color_theme(chosen);
    write_held_states();
    app_store.dispatch(set_theme(chosen));
  };
  const choose_language = async (code: string) => {
    set_language_code(code);
    await load_language_pack();
    set_page_intl(load_intl());
  };
  return (
    <RawIntlProvider value={intl}>
      <div id="stage-container" />
      <main id="tavlon_main_container">
        <nav>
          <ThemeChoice chosen={theme} choose={choose_theme} />
          <span>
            {language_codes.map((code) => (
              <button
                key={code}
                type="button"
                aria-pressed={code === get_language()}
                onClick={() => choose_language(code)}
              >
                {code}
              </button>
            ))}
          </span>
        </nav>
        <StateTable />
        <NoticeSamples />
        <LivePieces />
        <IconSheet />
      </main>
      <OverlayHost />
    </RawIntlProvider>
  );
}

function ThemeChoice({ chosen, choose }: { chosen: ColorTheme; choose: (theme: ColorTheme) => void }) {
  const text = useText();
  return (
    <span>
      {Object.values<ColorTheme>(THEMES).map((theme) => (
        <button key={theme.id} type="button" aria-pressed={theme === chosen} onClick={() => choose(theme)}>
          <i style={{ background: adjust_hsb(theme.primary_color) }} />
          {text(`header/${theme.id}`)}
        </button>
      ))}
    </span>
  );
}

install_editor();
install_files();
write_held_states();
await init_language(() => {});
createRoot(document.getElementById('root') as HTMLElement).render(
  <Provider store={app_store.get_store()}>
    <KitPage />
  </Provider>,
);
