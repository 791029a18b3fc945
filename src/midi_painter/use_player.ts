import { useCallback, useEffect, useRef, useState } from 'react';
import { parse, type RawMidi } from '#media/midi/piece.ts';
import { MidiVex } from '#media/midi/playback/midi_vex.ts';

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
    const on_step = (step: number) => set_playing({ player, step });
    if (player.play({ on_step, on_stop: stop }, from)) on_step(from);
  }
  return { ...playing, play, stop };
}
