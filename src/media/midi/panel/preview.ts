import { app_store } from '#app/store/app_store.ts';
import type { MidiEntry } from '#document/project_document.ts';
import { action_set_flyout_playing_id } from '../midi_state.ts';
import { try_parse } from '../piece.ts';
import { MidiVex } from '../playback/midi_vex.ts';

let player: MidiVex | undefined;

/** The player of the piece that the panel is playing. */
export const get_midi_player = () => player;

export function stop_preview() {
  const stopped = player;
  if (!stopped) return;
  player = undefined;
  stopped.stop();
  app_store.dispatch(action_set_flyout_playing_id(''));
}

/** Plays a piece for the panel, in place of the one that it was playing. */
export async function start_preview({ id, data, vol }: MidiEntry) {
  stop_preview();
  const piece = try_parse(data);
  if (!piece) return;
  const own = new MidiVex(piece);
  player = own;
  own.set_volume(vol);
  app_store.dispatch(action_set_flyout_playing_id(id));
  await own.load();
  if (player === own && !own.play({ on_stop: stop_preview })) stop_preview();
}
