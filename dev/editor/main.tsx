import '#start/store.ts';
import '#document/testing/idle_parts.ts';
/** The block workspace of a new project by itself, with its scenes and actors to choose from. */
import '#ui_kit/page_look.ts';
import './workspace_page.css';
import { useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { RawIntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { load_client_config } from '#app/config/client_config.ts';
import { type UiConfig, ui_config_variants } from '#app/config/ui_config_variants.ts';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { get_intl_messages, load_language_pack, set_language_code } from '#app/i18n/i18n_core.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { tell_language_change } from '#app/i18n/language_listeners.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { init_ui_config } from '#app/store/common_state.ts';
import { set_block_notch } from '#blocks/engine/block_editor.ts';
import { toolbox_visibility_saga } from '#blocks/toolbox/toolbox_visibility_saga.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import { OverlayHost } from '#editor/frame/dialogs/overlay_host.tsx';
import { BlockErrorNotice } from '#editor/frame/workspace/block_error_notice.tsx';
import { BlockWorkspaceContainer } from '#editor/frame/workspace/block_workspace.tsx';
import { WorkspaceToolbar } from '#editor/frame/workspace/workspace_toolbar.tsx';
import { Plyk } from '#plyk';
import { install_features } from '#start/features.ts';
import { measure_switch } from './bench.ts';
import { open_sample } from './open_sample.ts';

async function speak(code: string) {
  set_language_code(code);
  await load_language_pack();
  const intl = create_editor_intl(get_intl_messages());
  set_intl(intl);
  return intl;
}

function EntityBar({ set_language }: { set_language: (code: string) => void }) {
  const { scenes, actors, current_entity } = useAppSelector((state) => state.theatre_state);
  const entities = [
    ...Object.values(actors).map(({ id, name, scene }) => ({ id, name, current_scene: scene })),
    ...Object.values(scenes).map(({ id, screen_name }) => ({ id, name: screen_name, current_scene: id })),
  ];
  return (
    <nav>
      {entities.map(({ id, name, current_scene }) => (
        <button
          key={id}
          type="button"
          aria-pressed={id === current_entity}
          onClick={() => app_store.dispatch(action_select_entity({ current_entity: id, current_scene }))}
        >
          {name}
        </button>
      ))}
      <select aria-label="language" defaultValue="en" onChange={(event) => set_language(event.target.value)}>
        {['en', 'zh', 'tw', 'fr'].map((code) => (
          <option key={code}>{code}</option>
        ))}
      </select>
      <label>
        <input type="checkbox" onChange={(event) => set_block_notch(event.target.checked)} />
        notches
      </label>
    </nav>
  );
}

const first_intl = await speak('en');
await load_client_config(await (await fetch('/client_config.json')).json());
app_store.dispatch(init_ui_config(ui_config_variants.tavlon4 as UiConfig));
install_features();
entity_sagas();
toolbox_visibility_saga();

function WorkspacePage() {
  const [intl, set_intl] = useState(first_intl);
  useEffect(open_sample, []);
  const set_language = async (code: string) => {
    set_intl(await speak(code));
    await tell_language_change(code);
  };
  return (
    <RawIntlProvider value={intl}>
      <EntityBar set_language={set_language} />
      <main id="content_blockly">
        <BlockWorkspaceContainer />
        <WorkspaceToolbar />
      </main>
      <BlockErrorNotice />
      <OverlayHost />
    </RawIntlProvider>
  );
}

createRoot(document.getElementById('root') as HTMLElement).render(
  <Provider store={app_store.get_store()}>
    <WorkspacePage />
  </Provider>,
);

// Tests of this page look into the document and edit it as the panels do.
Object.assign(window, { measure_switch, Plyk, app_store, project_doc_adapter, project_doc_ops, editor_parts });
