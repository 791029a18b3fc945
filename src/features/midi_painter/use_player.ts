import { useCallback, useEffect, useRef, useState } from 'react';
import { parse, type RawMidi } from '#features/midi/piece.ts';
import { MidiVex } from '#features/midi/playback/midi_vex.ts';

/** Plays one piece at a time, for as long as the component is there. `step` is the one being heard. */
export function usePlayer() {
  const current = useRef<MidiVex>(undefined);
  const [playing, set_playing] = useState<{ player: MidiVex; step: number }>();

  const stop = useCallback(() => {
    const stopped = current.current;
    current.current = undefined;
    stopped?.stop();
    set_playing(undefined);
  }, []);
  useEffect(() => stop, [stop]);

  async function play(piece: RawMidi, from = 0) {
    stop();
    const player = new MidiVex(parse(piece));
    current.current = player;
    await player.load();
    if (current.current !== player) return;
    player.register_event('playing', (_, { step }) => set_playing({ player, step }));
    player.register_event('stop', stop);
    if (player.play_part(from, player.piece.length)) set_playing({ player, step: from });
  }
  return { ...playing, play, stop };
}
