import { clamp, is_finite } from '#app/utils/numbers.ts';
import type { FunctionTable } from '#runtime/functions/function_parts.ts';
import type { BlockArguments, DomainFunction } from '#vorn';
import { KEY_COUNT, MidiPlayer } from '../playback/midi_player.ts';

export const NOTE_BLOCKS = ['midi_play_note', 'midi_play_num_note'];

/** The piano's menu gives an index; a number counts the keys from 1, and up to 100 means the highest. */
function note_index(note: unknown): number {
  if (typeof note === 'object' && note && 'id' in note) return Number.parseInt(String(note.id), 10);
  const number = typeof note === 'number' ? Math.round(note) : Number.NaN;
  return number >= 0 && number <= 100 ? clamp(number, 1, KEY_COUNT) - 1 : Number.NaN;
}

const play_note =
  (index_of: (args: BlockArguments) => number): DomainFunction =>
  (args, interpreter_id, entity_id, { runtime_manager }) => {
    const [index, { beats }] = [index_of(args), args];
    if (!(index >= 0 && index < KEY_COUNT) || !is_finite(beats) || beats <= 0) return;
    runtime_manager.add_task({
      entity_id,
      interpreter_id,
      lifetime: 1000 * MidiPlayer.beats_to_seconds(beats),
      blocking: true,
      on_start: () => MidiPlayer.play_note(index, beats),
    });
  };

/** Piano notes and rests, which only older projects hold. */
export const note_domain_functions = (): FunctionTable => ({
  midi_get: ({ midi }) => ({ id: midi }),
  midi_play_note: play_note(({ note }) => note_index({ id: note })),
  midi_play_num_note: play_note(({ num_note }) => note_index(num_note)),
  midi_wait({ beats }, interpreter_id, entity_id, { runtime_manager }) {
    if (!is_finite(beats)) return;
    runtime_manager.thread_wait(entity_id, interpreter_id, 1000 * MidiPlayer.beats_to_seconds(beats));
  },
});
