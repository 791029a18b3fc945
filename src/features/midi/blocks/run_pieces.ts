/** The pieces of the running program. */
import type { MidiEntry } from '#document/project_document.ts';
import { try_parse } from '../piece.ts';
import { MidiVex } from '../playback/midi_vex.ts';

export type RunPiece = {
  id: string;
  name: string;
  player: MidiVex;
  /** The locks of the scripts that wait for its end. */
  waiting: { stop(): void }[];
};

/** A piece that cannot be played leaves a gap, so that the others keep their numbers. */
let pieces: (RunPiece | undefined)[] = [];

export const all_pieces = () => pieces.filter((piece) => piece !== undefined);

export function stop_all_pieces() {
  for (const { player } of all_pieces()) {
    player.stop();
    player.set_playback_rate(1);
  }
}

export function inject_runtime_data(entries: MidiEntry[]) {
  stop_all_pieces();
  pieces = entries.map(({ id, name, data, vol }) => {
    const piece = try_parse(data);
    if (!piece) return undefined;
    const player = new MidiVex(piece);
    player.set_volume(vol);
    void player.load();
    return { id, name, player, waiting: [] };
  });
}

/** The piece that a block means: the one at a position counted from 1, or one by its id or name. */
export function find_piece(reference: unknown) {
  if (typeof reference === 'number') return pieces[Math.round(reference) - 1];
  return pieces.find((piece) => piece?.id === reference) ?? pieces.find((piece) => piece?.name === reference);
}
