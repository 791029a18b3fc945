import { useState } from 'react';
import { usePopup } from '#ui_kit/use_popup.ts';
import { painter_text } from '../painter_text.ts';
import { isSameColor, PALETTE_THEMES } from '../store/colors.ts';
import { usePainter } from '../store/painter_store.ts';
import { recordRestyling, styleSelectedItemsStrokes } from '../tools/selection_commands.ts';
import { CustomPalette, CustomSwatch, Swatch } from './custom_palette.tsx';
import { Slider } from './slider.tsx';
import { useColorChoice } from './use_color_choice.ts';

const DEFAULT_STROKE_WIDTH = 4;

/** The value that all share, if they do. */
export const commonValue = <T,>(values: T[]) => (new Set(values).size === 1 ? values[0] : undefined);

/** The stroke of the selected paths and shapes. */
export function StrokeSlider({ items }: { items: paper.Item[] }) {
  const themeIndex = usePainter((state) => state.palette.currentThemeIndex);
  const [popover, setPopover] = useState<'colors' | 'palette'>();
  const colors = items.map(({ strokeColor }) => (strokeColor?.gradient ? '' : strokeColor?.toCSS(true)));
  const current = commonValue(colors) || undefined;
  const hasMultiStyles = new Set(colors).size > 1;
  const width = commonValue(items.map((item) => (item.strokeColor ? item.strokeWidth : 0))) ?? 0;
  const apply = (color: string) => styleSelectedItemsStrokes(color, width || DEFAULT_STROKE_WIDTH);
  const { customColor, choose, closePalette, palette } = useColorChoice('stroke', apply, () => setPopover(undefined));
  const wrapper = usePopup(popover !== undefined, closePalette);

  const removeStroke = () => {
    styleSelectedItemsStrokes(undefined, 0);
    recordRestyling();
    setPopover('colors');
  };
  const onCustomClick = () => {
    if (customColor && !isSameColor(customColor, current)) choose(customColor);
    else if (popover === 'palette') setPopover('colors');
    else setPopover('palette');
  };
  const chooseFromTheme = (color: string) => {
    choose(color);
    setPopover('colors');
  };
  return (
    <div ref={wrapper} className="painter-field">
      <label>
        {painter_text('stroke')}
        <button
          type="button"
          className="painter-input painter-choice"
          aria-expanded={popover !== undefined}
          onClick={() => (popover ? closePalette() : setPopover('colors'))}
        >
          {hasMultiStyles ? (
            painter_text('multi')
          ) : (
            <i className={current ? 'painter-swatch' : 'painter-swatch painter-no-stroke'} style={{ color: current }} />
          )}
        </button>
      </label>
      {popover && (
        <div className="painter-popover painter-stroke">
          {popover === 'palette' && <CustomPalette color={current ?? '#000'} {...palette} />}
          <div>
            <button
              type="button"
              className="painter-swatch painter-no-stroke"
              aria-label={painter_text('painter/no_stroke')}
              onClick={removeStroke}
            />
            {PALETTE_THEMES[themeIndex]?.map((color) => (
              <Swatch key={color} color={color} current={current} onClick={() => chooseFromTheme(color)} />
            ))}
            <CustomSwatch
              color={customColor}
              current={current}
              onClick={onCustomClick}
              onDoubleClick={() => setPopover('palette')}
            />
          </div>
          <div data-report-click="画板-描边点击">
            <span style={{ opacity: width ? 1 : 0.3 }}>
              {painter_text('strokeWidth')} {Math.round(width)}
            </span>
            <Slider
              label={painter_text('strokeWidth')}
              value={width}
              minValue={0}
              maxValue={40}
              disabled={!current}
              onChange={(value) => styleSelectedItemsStrokes(current, Math.max(value, 1))}
              onAfterChange={recordRestyling}
            />
          </div>
        </div>
      )}
    </div>
  );
}
