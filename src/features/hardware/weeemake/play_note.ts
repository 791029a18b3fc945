/*
 * Plays a half-second note on the buzzer of a ready ElfMini, or else through the computer's audio
 * output, where two oscillators with a common envelope are mixed.
 */
import { get_output } from '#features/midi/playback/audio_output.ts';
import { get_current_hardware } from '../project_board.ts';
import { ElfMini } from './elf_mini.ts';

/** In seconds. */
const [ATTACK, LENGTH, RELEASE] = [0.01, 0.5, 0.2];

/** Together they sound like a buzzer. */
const VOICES = [
  { type: 'sine', pitch: 1, volume: 0.2 },
  { type: 'square', pitch: 0.5, volume: 0.3 },
] as const;

function synthesize(frequency: number) {
  const { context, destination } = get_output();
  const now = context.currentTime;
  for (const { type, pitch, volume } of VOICES) {
    const oscillator = new OscillatorNode(context, { type, frequency: frequency * pitch });
    const envelope = new GainNode(context);
    // Rises within 0.01 s, holds until 0.3 s and fades out by 0.5 s. The second setValueAtTime
    // pins the volume at 0.3 s; without it the fade would start right after the attack.
    envelope.gain
      .setValueAtTime(0, now)
      .linearRampToValueAtTime(volume, now + ATTACK)
      .setValueAtTime(volume, now + LENGTH - RELEASE)
      .linearRampToValueAtTime(0, now + LENGTH);
    oscillator.connect(envelope).connect(destination);
    oscillator.start(now);
    oscillator.stop(now + LENGTH);
  }
}

/** On the board's buzzer where one is connected, else on the computer. */
export function play(frequency: number) {
  const device = get_current_hardware();
  // The buzzer takes milliseconds, so 0.5 becomes 500. If the command fails, the note is dropped
  // silently and not played on the computer.
  if (device instanceof ElfMini && device.firmwareReady) device.buzzer(frequency, LENGTH * 1000).catch(() => {});
  else synthesize(frequency);
}
