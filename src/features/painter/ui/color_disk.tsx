import { useState } from 'react';
import { usePopup } from '#ui_kit/use_popup.ts';
import { painter_text } from '../painter_text.ts';
import { isSameColor, PALETTE_THEMES } from '../store/colors.ts';
import { dispatch, usePainter } from '../store/painter_store.ts';
import { setPaletteCurrentFillColor, setPaletteCurrentThemeIndex } from '../store/palette_slice.ts';
import { colorSelectedItems } from '../tools/selection_commands.ts';
import { CustomPalette, CustomSwatch, Swatch } from './custom_palette.tsx';
import { IconFont } from './icon_font.tsx';
import { ThemeImage } from './theme_image.tsx';
import { useColorChoice } from './use_color_choice.ts';

function applyFill(color: string) {
  dispatch(setPaletteCurrentFillColor(color));
  return colorSelectedItems(color);
}

/** The colours beside the canvas: they are for the next stroke, and for what is selected. */
export function ColorDisk() {
  const current = usePainter((state) => state.palette.currentFillColor);
  const themeIndex = usePainter((state) => state.palette.currentThemeIndex);
  const [popover, setPopover] = useState<'themes' | 'palette'>();
  const { customColor, choose, closePalette, palette } = useColorChoice('fill', applyFill, () => setPopover(undefined));
  const themes = usePopup(popover === 'themes', closePalette);
  const custom = usePopup(popover === 'palette', closePalette);
  // First it is a colour like the others; once that is the current one, it opens the palette.
  const onCustomClick = () => {
    if (customColor) choose(customColor);
    if (popover === 'palette') closePalette();
    else if (!customColor || isSameColor(customColor, current)) setPopover('palette');
  };
  const chooseTheme = (index: number) => {
    dispatch(setPaletteCurrentThemeIndex(index));
    setPopover(undefined);
  };
  return (
    <div className="painter-colors">
      {PALETTE_THEMES[themeIndex]?.map((color) => (
        <Swatch key={color} color={color} current={current} onClick={() => choose(color)} />
      ))}
      <div ref={themes}>
        <button
          type="button"
          className="painter-swatch painter-more-colors"
          aria-label={painter_text('painter/color_groups')}
          aria-expanded={popover === 'themes'}
          onClick={() => setPopover(popover === 'themes' ? undefined : 'themes')}
        >
          <IconFont type="icon-ellipsis" />
        </button>
        {popover === 'themes' && (
          <div className="painter-popover painter-themes">
            {PALETTE_THEMES.map((colors, index) => (
              <button
                key={colors[0]}
                type="button"
                aria-label={`${painter_text('painter/color_groups')} ${index + 1}`}
                aria-pressed={index === themeIndex}
                data-report-click={`画板-色组${index + 1}`}
                onClick={() => chooseTheme(index)}
              >
                <ThemeImage index={index} />
                <span>
                  {colors.map((color) => (
                    <i key={color} style={{ background: color }} />
                  ))}
                </span>
              </button>
            ))}
          </div>
        )}
      </div>
      <div ref={custom}>
        <CustomSwatch
          color={customColor}
          current={current}
          onClick={onCustomClick}
          onDoubleClick={() => setPopover('palette')}
        />
        {popover === 'palette' && (
          <div className="painter-popover painter-fill-palette">
            <CustomPalette color={current} {...palette} />
          </div>
        )}
      </div>
    </div>
  );
}
