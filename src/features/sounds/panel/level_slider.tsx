import type { CSSProperties } from 'react';
import { Icon } from '#ui_kit/icons/icon.tsx';

type LevelSliderProps = {
  icon: string;
  label: string;
  /** In percent, as are `min` and `max`. */
  value: number;
  min?: number;
  max?: number;
  on_press: () => void;
  on_change: (value: number) => void;
};

/** The volume or speed of a sound or a piece. */
export const LevelSlider = ({ icon, label, value, min = 0, max = 100, on_press, on_change }: LevelSliderProps) => (
  <label title={label}>
    <Icon id={icon} size={18} />
    <input
      type="range"
      aria-label={label}
      min={min}
      max={max}
      value={value}
      style={{ '--filled': (value - min) / (max - min) } as CSSProperties}
      onPointerDown={on_press}
      onKeyDown={(event) => event.stopPropagation()}
      onChange={({ target }) => on_change(target.valueAsNumber)}
    />
    <span aria-hidden>{value}</span>
  </label>
);
