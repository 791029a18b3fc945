import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { app_events } from '#app/events/app_events.ts';
import { get_select_workspace_service } from '#app/events/service_bus.ts';
import { app_store, type RootState, useAppSelector } from '#app/store/app_store.ts';
import { Plyk } from '#plyk';
import { set_code_need_update } from './code_panel_state.ts';
import type { CodeLanguage, CodeWriter } from './code_writer.ts';

const SUBSCRIPTION = 'code_panel';

/** Where the names in the text come from: a rename changes no block. */
const sources_of_names = (state: RootState) => [
  state.theatre_state.actors,
  state.theatre_state.scenes,
  state.theatre_state.styles,
  state.theatre_state.groups,
  state.variable_state,
  state.audio_state,
  state.midi_state,
  state.cloud_variable_state,
];

function mark_stale() {
  if (!app_store.get_state().code_panel_state.need_update) app_store.dispatch(set_code_need_update(true));
}

/** Marks the text stale at each edit, rename and switch of entity, until the result is called. */
function watch_scripts() {
  let workspace = Plyk.mainWorkspace;
  workspace?.add_patch_listener(mark_stale);
  // Another language or teaching mode brings a new workspace, in which the entity is then selected.
  const follow_selection = () => {
    workspace = Plyk.mainWorkspace;
    workspace?.add_patch_listener(mark_stale);
    mark_stale();
  };
  get_select_workspace_service().subscribe(SUBSCRIPTION, { callback: follow_selection });
  // The workspace reports the user's own edits alone.
  app_events.on('scripts_followed', mark_stale);
  let sources = sources_of_names(app_store.get_state());
  const unsubscribe = app_store.subscribe(() => {
    const before = sources;
    sources = sources_of_names(app_store.get_state());
    if (sources.some((source, index) => source !== before[index])) mark_stale();
  });
  return () => {
    workspace?.remove_patch_listener(mark_stale);
    get_select_workspace_service().unsubscribe(SUBSCRIPTION);
    app_events.off('scripts_followed', mark_stale);
    unsubscribe();
  };
}

const code_now = (write: CodeWriter, language: CodeLanguage) =>
  Plyk.mainWorkspace ? write(Plyk.mainWorkspace, language) : '';

/** The text of the scripts shown, written at most once a frame. */
export function useCode(write: CodeWriter, language: CodeLanguage) {
  const need_update = useAppSelector((state) => state.code_panel_state.need_update);
  const [code, set_code] = useState(() => code_now(write, language));
  useEffect(watch_scripts, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the frame below reads the new language
  useEffect(mark_stale, [language]);
  useEffect(() => {
    if (!need_update) return;
    const frame = requestAnimationFrame(() => {
      // Drawn at once, so that an edit right after it is not taken for the one just written.
      flushSync(() => app_store.dispatch(set_code_need_update(false)));
      set_code(code_now(write, language));
    });
    return () => cancelAnimationFrame(frame);
  }, [need_update, write, language]);
  return code;
}
