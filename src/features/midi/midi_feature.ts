/*
 * Connects the MIDI pieces to the editor and the runtime: install_midi fills the registries, and
 * the other functions run only through the hooks it adds. Opening a project copies its pieces into
 * the store and then loads their sounds. Starting a program hands the pieces from the store to the
 * runtime, so open has to come before start. Closing a project and stopping a program share one
 * stop.
 */
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { add_entries } from '#blocks/engine/fields/add_entries.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import midi_music from './block_images/midi_music.svg?inline';
import { midi_blocks } from './blocks/midi_blocks.ts';
import { midi_domain_functions } from './blocks/midi_functions.ts';
import { inject_runtime_data, stop_all_pieces } from './blocks/run_pieces.ts';
import { hide_midi_keyboard, show_midi_keyboard } from './keyboard/note_field.ts';
import { midi_category, midi_help } from './midi_category.ts';
import { midi_effects } from './midi_effects.ts';
import { action_add_midis, action_clear_midis, action_reorder_midi } from './midi_state.ts';
import { stop_preview } from './panel/preview.ts';
import { ALL_INSTRUMENTS, try_parse } from './piece.ts';
import { backing_tracks, instruments } from './playback/resources.ts';
import { play_note } from './playback/voices.ts';
import { compose_piece } from './project_pieces.ts';

/** A program that starts at once must be heard. */
async function load_sounds_of({ midimusic }: ProjectDocument) {
  // A piece that cannot be parsed counts as none, so one broken piece does not keep the sounds of
  // the others from loading.
  const used = midimusic.flatMap(([, { data }]) => try_parse(data) ?? []);
  await Promise.all(used.flatMap(({ inst, obb }) => [instruments.init(inst), backing_tracks.init(obb)]));
}

function open(project: ProjectDocument) {
  // Adding merges into the map already in the store, so without this the pieces of the project
  // opened before would remain.
  app_store.dispatch(action_clear_midis());
  app_store.dispatch(action_add_midis(project.midimusic.map(([, piece]) => piece)));
  // A copy, so that the store does not share its array with the project document.
  app_store.dispatch(action_reorder_midi([...project.midi_order]));
  return load_sounds_of(project);
}

/** One by one, and after those of the project: their many files would hold up what else the page loads. */
async function load_all_instruments() {
  // Without an open project the full list is loaded straight away.
  const project = project_doc_adapter.getDoc();
  if (project) await load_sounds_of(project);
  for (const name of ALL_INSTRUMENTS) await instruments.init(name);
}

function start() {
  const { midis, midi_order } = app_store.get_state().midi_state;
  // Pieces go over in panel order, and an id without a piece is skipped. The panel numbers its
  // rows from the same filtered list, so the two must stay alike: with ids a, x, b and no piece x,
  // b is number 2 in both.
  inject_runtime_data(midi_order.flatMap((id) => midis.get(id) ?? []));
}

function stop() {
  stop_preview();
  stop_all_pieces();
}

export function install_midi() {
  block_images.add({ BLOCK_MIDIMUSIC_ICON: midi_music });
  categories.add(midi_category);
  flyout_help_texts.add(midi_help);
  project_doc_adapter.registerEffects(midi_effects, 'midimusic');
  project_hooks.add({ midi: { open, close: stop } });
  run_hooks.add({ midi: { start, stop } });
  block_definitions.add(midi_blocks);
  function_groups.add({ midi: midi_domain_functions });
  // The void lets start resolve at once, so whoever awaits it does not wait for every instrument.
  extensions.add({ midi: { switches: ['midimusic'], start: async () => void load_all_instruments() } });
  lab_extension_items.add({
    midimusic: {
      image: '#icondianziqin1',
      report_name: 'midimusic',
      on_added: () => report_click('midi音乐-确认添加'),
    },
  });
  flyout_panels.add({
    midimusic_widget: {
      category: 'midimusic',
      shown_by: 'midimusic',
      load: async () => (await import('./panel/midi_panel.tsx')).MidiPanelComponent,
    },
  });
  add_entries.add({ midimusic: compose_piece });
  // Callers pass only the note; the instrument is fixed here.
  connect_editor_parts({ midi_module: { play_note: (note) => play_note('game', note) }, show_midi_keyboard });
  overlays.add({
    midi_keyboard: {
      place: 'page',
      is_shown: (state) => state.midi_state_old.is_show,
      close: hide_midi_keyboard,
      load: async () => (await import('./keyboard/note_keyboard_panel.tsx')).MidiNoteKeyboardPanel,
    },
  });
}
