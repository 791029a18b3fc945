import './colors.css';
import { colord } from 'colord';
import { type ComponentProps, useState } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { painter_text } from '../painter_text.ts';
import { colorFromHueAndSlider, hueSteps, isSameColor, type Mix, mixOf, shadesOfHue } from '../store/colors.ts';
import { usePainter } from '../store/painter_store.ts';
import { IconButton, IconFont } from './icon_font.tsx';
import { Slider } from './slider.tsx';

type SwatchProps = ComponentProps<'button'> & { color: string; current: string | undefined };

const Check = ({ color }: { color: string }) => (
  <span style={{ color: colord(color).brightness() > 0.75 ? '#4a4a4a' : 'white' }}>
    <IconFont type="icon-check" />
  </span>
);

export function Swatch({ color, current, ...button }: SwatchProps) {
  const isChosen = isSameColor(color, current);
  return (
    <button
      {...button}
      type="button"
      className="painter-swatch"
      style={{ color }}
      aria-label={color}
      aria-pressed={isChosen}
    >
      {isChosen && <Check color={color} />}
    </button>
  );
}

/** A rainbow ring around the colour last mixed. */
export const CustomSwatch = ({ color, current, ...button }: Partial<SwatchProps>) => (
  <button
    {...button}
    type="button"
    className={class_names('painter-swatch', 'painter-custom-swatch')}
    aria-label={painter_text('painter/custom_color')}
  >
    <i style={{ background: color }}>{color && isSameColor(color, current) && <Check color={color} />}</i>
  </button>
);

type CustomPaletteProps = {
  color: string;
  onColorChange: (color: string) => void;
  onAfterColorChange: () => void;
  onPickerClick: () => void;
};

const rail = (colors: string[]) => `linear-gradient(to right, ${colors})`;

/** Two sliders to mix a colour, the eyedropper, and the recent colours. */
export function CustomPalette({ color, onColorChange, onAfterColorChange, onPickerClick }: CustomPaletteProps) {
  const historyColorList = usePainter((state) => state.palette.historyColorList);
  // White and black have no hue, but the slider must keep its place on the way through them.
  const [lastMix, setLastMix] = useState(() => mixOf(color));
  const mix = isSameColor(colorFromHueAndSlider(lastMix), color) ? lastMix : mixOf(color);
  const slider = (part: keyof Mix, maxValue: number, colors: string[]) => (
    <Slider
      className={`painter-${part}`}
      style={{ color, background: rail(colors) }}
      label={painter_text(`painter/${part}`)}
      value={mix[part]}
      minValue={0}
      maxValue={maxValue}
      onChange={(value) => {
        const next = { ...mix, [part]: value };
        setLastMix(next);
        onColorChange(colorFromHueAndSlider(next));
      }}
      onAfterChange={onAfterColorChange}
    />
  );
  const chooseRecent = (recent: string) => {
    onColorChange(recent);
    onAfterColorChange();
  };
  return (
    <div className="painter-palette">
      {slider('shade', 100, shadesOfHue(mix.hue))}
      <div>
        <IconButton iconType="icon-picker" label="painter/pick_color" report="画板-吸色" onClick={onPickerClick} />
        {slider('hue', 359, hueSteps())}
      </div>
      {historyColorList.length > 0 && (
        <div className="painter-recent">
          <span>{painter_text('painter/recent_colors')}</span>
          {historyColorList.map((recent) => (
            <Swatch
              key={recent}
              color={recent}
              current={color}
              data-report-click="画板-历史颜色使用次数"
              onClick={() => chooseRecent(recent)}
            />
          ))}
        </div>
      )}
    </div>
  );
}
