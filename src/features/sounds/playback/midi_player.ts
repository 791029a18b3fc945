import { get_client_config } from '#app/config/client_config.ts';
import { AudioPlayer } from './audio_player.ts';

export const KEY_COUNT = 88;
const BEATS_PER_MINUTE = 60;
/** Milliseconds in which a released key dies away. */
const RELEASE = 120;

/** Starts loading a note unless it is there, and gives its id in the player. */
function load_note(index: number) {
  const id = `piano/${index}`;
  const url = `${get_client_config().tv_path}tavlon/midi/piano/${index + 1}.mp3`;
  if (!AudioPlayer.check_sound(id)) AudioPlayer.load(id, url).catch((error) => console.warn(error));
  return id;
}

/** Plays single piano notes. A note is its index among the keys: 0 is A0, 39 middle C. */
export const MidiPlayer = {
  beats_to_seconds: (beats: number) => (beats * 60) / BEATS_PER_MINUTE,

  /** A tune would stumble if each note were fetched only when its turn comes. */
  preload() {
    for (let index = 0; index < KEY_COUNT; index++) load_note(index);
  },

  play_note(index: number, beats: number) {
    const note = AudioPlayer.play(load_note(index));
    setTimeout(() => note.fade_out(RELEASE), 1000 * MidiPlayer.beats_to_seconds(beats));
  },
};
