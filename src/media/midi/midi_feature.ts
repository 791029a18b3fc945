import { app_store } from '#app/store/app_store.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { midi_effects } from './midi_effects.ts';
import { action_add_midi, action_clear_midis, action_reorder_midi } from './midi_state.ts';

function open({ midimusic, midi_order }: ProjectDocument) {
  app_store.dispatch(action_clear_midis());
  for (const [, piece] of midimusic) app_store.dispatch(action_add_midi(piece));
  app_store.dispatch(action_reorder_midi([...midi_order]));
}

export function install_midi() {
  project_doc_adapter.registerEffects(midi_effects, 'midimusic');
  project_hooks.add({ midi: { open } });
}
