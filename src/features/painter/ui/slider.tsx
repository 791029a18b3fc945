import { type CSSProperties, type ReactNode, useState } from 'react';
import { clamp } from '#app/utils/numbers.ts';
import { to_usual_width } from '#app/utils/texts.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { TypedInput } from '#ui_kit/inputs/typed_input.tsx';
import { usePopup } from '#ui_kit/use_popup.ts';

type SliderProps = {
  label: string;
  value: number;
  minValue: number;
  maxValue: number;
  onChange: (value: number) => void;
  /** The handle has been let go. */
  onAfterChange?: () => void;
};

type Look = { className?: string; style?: CSSProperties; disabled?: boolean };

export const Slider = ({
  label,
  value,
  minValue,
  maxValue,
  onChange,
  onAfterChange,
  className,
  ...look
}: SliderProps & Look) => (
  <input
    {...look}
    type="range"
    className={class_names('painter-slider', className)}
    aria-label={label}
    min={minValue}
    max={maxValue}
    value={value}
    onChange={({ currentTarget }) => onChange(currentTarget.valueAsNumber)}
    onPointerUp={onAfterChange}
    onKeyUp={onAfterChange}
  />
);

type RangeSliderProps = Omit<SliderProps, 'value'> & {
  /** A text where there is no single value. */
  value: number | string;
  unit?: string;
  /** Stands above the handle while the pointer is on the slider. */
  tips?: ReactNode;
};

/** A number field that opens a slider above itself. */
export function RangeSlider({ unit, tips, ...slider }: RangeSliderProps) {
  const { label, value, minValue, maxValue, onChange, onAfterChange } = slider;
  const [isOpen, setIsOpen] = useState(false);
  /** While typing, the field may be empty or hold less than the minimum. */
  const [typed, setTyped] = useState<string>();
  const wrapper = usePopup(isOpen, () => setIsOpen(false));
  const position = typeof value === 'number' ? value : minValue;
  const type = (text: string) => {
    if (!/^\d*$/.test(text)) return;
    setTyped(text && String(Math.min(Number(text), maxValue)));
    onChange(clamp(Number(text), minValue, maxValue));
  };
  return (
    <div ref={wrapper} className="painter-field">
      <label>
        {label}
        <TypedInput
          className={class_names('painter-input', typeof value === 'string' && 'painter-input-wide')}
          inputMode="numeric"
          value={typed ?? value}
          onChange={({ currentTarget }) => type(to_usual_width(currentTarget.value))}
          onFocus={({ currentTarget }) => {
            setIsOpen(true);
            currentTarget.select();
          }}
          onBlur={() => {
            setTyped(undefined);
            onAfterChange?.();
          }}
          onKeyDown={({ key, currentTarget }) => {
            if (key === 'Enter' || key === 'Escape') currentTarget.blur();
          }}
        />
        {unit}
      </label>
      {isOpen && (
        <div className="painter-popover painter-range">
          <Slider {...slider} value={position} />
          <div
            className="painter-range-tips"
            style={{ left: 24 + ((position - minValue) / (maxValue - minValue)) * 152 }}
          >
            {tips}
          </div>
        </div>
      )}
    </div>
  );
}
