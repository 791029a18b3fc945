import { add_entries } from '#blocks/engine/fields/add_entries.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { provide_saved_parts } from '#document/saved_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { uses_blocks } from '#runtime/compile/compile_driver.ts';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { open_sound_library } from './add_menu.ts';
import { audio_effects } from './audio_effects.ts';
import {
  get_saved_sound_order,
  get_saved_sounds,
  load_project_sounds,
  reset_sound_levels,
  unload_project_sounds,
} from './audio_resources.ts';
import { NOTE_BLOCKS, note_domain_functions } from './blocks/note_functions.ts';
import { sound_domain_functions } from './blocks/sound_functions.ts';
import { voice_domain_functions } from './blocks/voice_functions.ts';
import { stop_volume_meter } from './microphone/volume_meter.ts';
import { AudioPanelComponent } from './panel/audio_panel.tsx';
import { AudioPlayer } from './playback/audio_player.ts';
import { MidiPlayer } from './playback/midi_player.ts';
import { stop_all_audio } from './stop_all_audio.ts';

function open({ audio }: ProjectDocument) {
  unload_project_sounds();
  load_project_sounds(audio, 'tpx');
}

function start() {
  if (uses_blocks(NOTE_BLOCKS)) MidiPlayer.preload();
  AudioPlayer.wake();
}

function stop() {
  stop_all_audio();
  stop_volume_meter();
  reset_sound_levels();
}

export function install_sounds() {
  project_doc_adapter.registerEffects(audio_effects, 'audio');
  project_hooks.add({ sounds: { open, close: stop_all_audio } });
  provide_saved_parts('sounds', { audio: get_saved_sounds, audio_order: get_saved_sound_order });
  run_hooks.add({ sounds: { start, stop } });
  function_groups.add({ sounds: sound_domain_functions, notes: note_domain_functions, voice: voice_domain_functions });
  flyout_panels.add({ audio_widget: { category: 'sound', Panel: AudioPanelComponent } });
  add_entries.add({ audio: open_sound_library });
  dialogs.add({
    recording: { load: async () => (await import('./recording/recording_dialog.tsx')).load_recording_dialog() },
  });
}
