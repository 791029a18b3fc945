import '#ui_kit/page_look.ts';
import './stage_page.css';
import { createRoot } from 'react-dom/client';
import { RawIntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { get_intl_messages, init_language, set_language_code } from '#app/i18n/i18n_core.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import { ContextMenuHost } from '#ui_kit/menus/context_menu_host.tsx';
import { TheaterPanel } from '../panel/theater_panel.tsx';
import { theatre_sagas } from '../theatre_sagas.ts';
import { open_template } from './open_template.ts';
import { Tools } from './tools.tsx';

set_language_code('en');
await init_language(() => {});
const intl = create_editor_intl(get_intl_messages());
set_intl(intl);
app_store.run_flow(entity_sagas);
app_store.run_flow(theatre_sagas);
createRoot(document.getElementById('root') as HTMLElement).render(
  <Provider store={app_store.get_store()}>
    <RawIntlProvider value={intl}>
      <main id="tavlon_main_container">
        <TheaterPanel />
        <Tools />
      </main>
      <ContextMenuHost />
    </RawIntlProvider>
  </Provider>,
);
await open_template();
