import '#start/store.ts';
import '#document/testing/idle_parts.ts';
import '#ui_kit/page_look.ts';
import './stage_page.css';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { RawIntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { get_intl_messages, init_language, load_language_pack, set_language_code } from '#app/i18n/i18n_core.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import { TheaterPanel } from '#editor/panels/stage/theater_panel.tsx';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { theatre_sagas } from '#stage/theatre_sagas.ts';
import { ContextMenuHost } from '#ui_kit/menus/context_menu_host.tsx';
import { open_template } from './open_template.ts';

await init_language(() => {});
set_language_code('en');
await load_language_pack();
const intl = create_editor_intl(get_intl_messages());
set_intl(intl);
entity_sagas();
theatre_sagas();
function Menu() {
  return useAppSelector((state) => state.context_menu_state.is_show) && <ContextMenuHost />;
}

const { Tools } = await import('./tools.tsx'); // it makes the stage, which speaks the page's language
const root = createRoot(document.getElementById('root') as HTMLElement);
// At once: the stage has a view only when its panel is in the page.
flushSync(() =>
  root.render(
    <Provider store={app_store.get_store()}>
      <RawIntlProvider value={intl}>
        <main id="tavlon_main_container">
          <TheaterPanel />
          <Tools />
        </main>
        <Menu />
      </RawIntlProvider>
    </Provider>,
  ),
);
await open_template();
await get_stage_facade().screenshot(); // the first frame
document.title = 'Stage: ready';
