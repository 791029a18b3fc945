import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import type { DomainFunction } from '#vorn';
import { INSTRUMENTS, NOTES, notes_at } from '../piece.ts';
import { all_pieces, find_piece, type RunPiece, stop_all_pieces } from './run_pieces.ts';

const MIDI_PLAY_NOTE_EVENT = 'on_midimusic_play_note';
const MIDI_PLAY_COLUMN_EVENT = 'on_midimusic_play_columns';
const MAX_COLUMN = 240;
const MAX_SPEED = 4;
/** A script that waited for the end of a piece goes on in the next frame, and a loop begins again in the one after. */
const FRAMES_TO_FOLLOW = 2;

/** The step of a column, which blocks count from 1. */
const step_of = (column: unknown, most = MAX_COLUMN) =>
  typeof column === 'number' && column >= 0.5 && column <= most ? Math.round(column) - 1 : undefined;

/** One note gives its number, several a list from the last track up. A pitch without a row is 0. */
function note_numbers({ player }: RunPiece, step: number) {
  const numbers = notes_at(player.piece, step).map(({ name }) => NOTES.indexOf(name) + 1);
  return numbers.length === 1 ? numbers[0] : numbers.reverse();
}

/** The two hats are conditions on what was heard in this frame. */
function register_hats({ vorn }: FunctionParts) {
  const heard = (action_id: string, sub_type: string) =>
    vorn.get_runtime_data().get_action_state_value({ action_id, action_namespace: '', sub_type });
  const hats: Record<string, DomainFunction> = {
    [MIDI_PLAY_NOTE_EVENT]({ midimusic, note }) {
      const name = typeof note === 'number' ? NOTES[Math.round(note) - 1] : note;
      const pieces = midimusic === 'any' ? all_pieces() : [find_piece(midimusic)];
      return pieces.some((piece) => piece && heard(MIDI_PLAY_NOTE_EVENT, `${piece.id}${name}`) !== '');
    },
    [MIDI_PLAY_COLUMN_EVENT]({ midimusic, column_num }) {
      const piece = find_piece(midimusic);
      if (!piece || typeof column_num !== 'number') return false;
      return heard(MIDI_PLAY_COLUMN_EVENT, `${piece.id}/${Math.round(column_num)}`) !== '';
    },
  };
  const registry = vorn.get_registry();
  const statefulness = { default_value: '', automatic_transitions: 'one_frame', use_sub_type: true } as const;
  for (const [id, domain_function] of Object.entries(hats)) {
    registry.register({ namespace: '', id, domain_function, metadata: { restart_when_finished: true } });
    registry.register_action_type({ namespace: '', id, statefulness });
  }
}

/** Playing the project's MIDI pieces. */
export function midi_domain_functions(parts: FunctionParts): FunctionTable {
  register_hats(parts);
  const send = (id: string, sub_type: string, value: unknown) =>
    parts.vorn.get_runtime_manager().send_action({ id, namespace: '', sub_type, value });

  const current_frame = () => parts.vorn.get_runtime_manager().get_elapsed_frames();
  let last_end: { frame: number; time?: number } = { frame: 0 };

  /** A piece that is playing goes on. Tells whether it plays now. */
  function play({ id, player, waiting }: RunPiece, from = 0, to = player.piece.length) {
    if (player.is_playing) return true;
    player.remove_all_event();
    player.register_event('playing', (names, { step }) => {
      for (const name of names) send(MIDI_PLAY_NOTE_EVENT, id + name, name);
      // One action for each "every so many columns": a second step in the same frame then hides none of them.
      const played = step - from + 1;
      for (let every = 1; every <= played; every++) {
        if (played % every === 0) send(MIDI_PLAY_COLUMN_EVENT, `${id}/${every}`, played);
      }
    });
    player.register_event('end', (_names, _info, time) => {
      last_end = { frame: current_frame(), time };
    });
    player.register_event('stop', () => {
      for (const lock of waiting.splice(0)) lock.stop();
    });
    const is_follower = current_frame() - last_end.frame <= FRAMES_TO_FOLLOW;
    return player.play_part(from, to, is_follower ? last_end.time : undefined);
  }

  const chosen_piece: DomainFunction = ({ midimusic_id }) => midimusic_id;
  return {
    get_midis: chosen_piece,
    get_whole_midis: chosen_piece,
    get_any_midis: chosen_piece,
    get_notes: ({ note }) => note,
    play_midimusic({ midimusic }) {
      const piece = find_piece(midimusic);
      if (piece) play(piece);
    },
    play_midimusic_till_end({ midimusic }, interpreter_id, entity_id, { runtime_manager }) {
      const piece = find_piece(midimusic);
      if (!piece || !play(piece)) return;
      const lock = runtime_manager.get_thread_lock(entity_id, interpreter_id);
      piece.waiting.push(lock);
      // The music of a scene ends with it.
      lock.on_abandoned((is_scene_left) => is_scene_left && piece.player.stop());
    },
    stop_midimusic({ midimusic }) {
      if (midimusic === 'all') stop_all_pieces();
      else find_piece(midimusic)?.player.stop();
    },
    set_midimusic_instrument({ midimusic, instrument }) {
      find_piece(midimusic)?.player.set_instrument(INSTRUMENTS.find((known) => known === instrument) ?? 'midi');
    },
    set_midimusic_speed({ speed }) {
      if (typeof speed !== 'number' || !Number.isFinite(speed) || speed <= 0) return;
      for (const { player } of all_pieces()) player.set_playback_rate(Math.min(speed, MAX_SPEED));
    },
    play_midimusic_column({ midimusic, FROM, TO }) {
      const piece = find_piece(midimusic);
      const from = step_of(FROM);
      const to = TO === undefined ? from : step_of(TO, Number.POSITIVE_INFINITY);
      if (piece && from !== undefined && to !== undefined) play(piece, from, to);
    },
    midimusic_column_tag({ midimusic, TYPE, INDEX }) {
      const piece = find_piece(midimusic);
      if (!piece) return [];
      const { bpm, playback_rate } = piece.player.get_midi_info();
      if (TYPE === 'beat') return Math.round(bpm * playback_rate);
      const step = step_of(INDEX);
      return step === undefined ? undefined : note_numbers(piece, step);
    },
  };
}
