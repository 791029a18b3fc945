import { useEffect, useState } from 'react';
import { INSTRUMENTS, type InstrumentEnum, type RawMidi } from '#features/midi/piece.ts';
import { midi_url } from '#features/midi/playback/resources.ts';
import { read_example } from '../help/examples.ts';
import { getMessage } from '../messages.ts';
import { usePlayer } from '../use_player.ts';

export const instrument_title = (inst: string) => getMessage(`midi/painter/instrument/${inst}`);

/** Of an instrument or a backing style. */
export const image_url = (name: string) => midi_url(`img/${name}.svg`);

type InstrumentPopupProps = { inst: InstrumentEnum; selectInst: (inst: InstrumentEnum) => void };

/** The instrument under the pointer plays a little tune. */
export function InstrumentPopup({ inst, selectInst }: InstrumentPopupProps) {
  const { play, stop } = usePlayer();
  const [tune, set_tune] = useState<RawMidi>();
  useEffect(() => void read_example('inst/example/inst-example').then(set_tune), []);
  return INSTRUMENTS.map((one) => (
    <button
      key={one}
      type="button"
      className="choice"
      aria-pressed={one === inst}
      data-report-click={`midi音乐-音乐切换-${instrument_title(one)}`}
      onPointerEnter={() => tune && play({ ...tune, inst: one })}
      onPointerLeave={stop}
      onClick={() => selectInst(one)}
    >
      <img src={image_url(one)} alt="" width={48} height={48} />
      {instrument_title(one)}
    </button>
  ));
}
