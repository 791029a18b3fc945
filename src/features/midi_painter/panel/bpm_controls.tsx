import { type CSSProperties, useState } from 'react';
import { clamp } from '#app/utils/numbers.ts';
import { to_usual_width } from '#app/utils/texts.ts';
import { TypedInput } from '#ui_kit/inputs/typed_input.tsx';
import { getMessage } from '../messages.ts';

const MIN_BPM = 30;
const MAX_BPM = 240;

type BpmProps = { bpm: number; setBpm: (bpm: number) => void };

export function BpmInput({ bpm, setBpm, on_click }: BpmProps & { on_click: () => void }) {
  const [typed, set_typed] = useState<string>();
  function commit() {
    if (typed) setBpm(clamp(Number(typed), MIN_BPM, MAX_BPM));
    set_typed(undefined);
  }
  return (
    <TypedInput
      id="midi-bpm"
      className="value"
      inputMode="numeric"
      autoComplete="off"
      value={typed ?? bpm}
      onClick={on_click}
      onFocus={({ target }) => target.select()}
      onChange={({ target }) => set_typed(to_usual_width(target.value).replace(/\D/g, ''))}
      // The focus stays in the painter, whose keys then work again.
      onKeyDown={({ key, currentTarget }) =>
        key === 'Enter' && currentTarget.closest<HTMLElement>('[role=dialog]')?.focus()
      }
      onBlur={commit}
    />
  );
}

export const BpmSlider = ({ bpm, setBpm }: BpmProps) => (
  <>
    {getMessage('midi/painter/bpm/slow')}
    <input
      type="range"
      aria-label={getMessage('midi/painter/panel/label/bpm')}
      min={MIN_BPM}
      max={MAX_BPM}
      value={bpm}
      style={{ '--filled': `${(100 * (bpm - MIN_BPM)) / (MAX_BPM - MIN_BPM)}%` } as CSSProperties}
      onChange={({ target }) => setBpm(target.valueAsNumber)}
    />
    {getMessage('midi/painter/bpm/fast')}
  </>
);
