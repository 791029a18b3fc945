import { app_store } from '#app/store/app_store.ts';
import type { MidiEntry } from '#document/project_document.ts';
import { action_set_flyout_playing_id } from '../midi_state.ts';
import { try_parse } from '../piece.ts';
import { MidiVex } from '../playback/midi_vex.ts';

const player = new MidiVex();

/** The player of the piece that the panel is playing. */
export const get_midi_player = () => player;

const playing_id = () => app_store.get_state().midi_state.playing_id;

export function stop_preview() {
  if (playing_id()) app_store.dispatch(action_set_flyout_playing_id(''));
  player.stop();
}
player.register_event('stop', stop_preview);

/** Plays a piece for the panel, in place of the one that it was playing. */
export async function start_preview({ id, data, vol }: MidiEntry) {
  stop_preview();
  const midi = try_parse(data);
  if (!midi) return;
  player.update({ midi, obb: midi.obb }).set_volume(vol);
  app_store.dispatch(action_set_flyout_playing_id(id));
  await player.load();
  if (playing_id() === id && !player.play()) stop_preview();
}
