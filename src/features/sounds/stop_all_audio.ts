import { AudioPlayer } from './playback/audio_player.ts';
import { stop_all_speech } from './voice/speech.ts';

/** Silences sounds, notes, previews and speech. Whoever waits for one of them goes on. */
export function stop_all_audio() {
  stop_all_speech();
  AudioPlayer.stop();
}
