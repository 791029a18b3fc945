import { useRef } from 'react';
import { pickCanvasColor } from '../flows/pick_color.ts';
import { dispatch, usePainter } from '../store/painter_store.ts';
import { setPaletteCustomColor, setTavlonHistoryColor } from '../store/palette_slice.ts';
import { recordRestyling } from '../tools/selection_commands.ts';

/**
 * Choosing a fill or a stroke colour. `apply` tells whether it has recoloured something: only then a colour becomes
 * a recent one, and a mixed colour only when its palette is closed.
 */
export function useColorChoice(use: 'fill' | 'stroke', apply: (color: string) => boolean, hidePalette: () => void) {
  const customColor = usePainter((state) => state.palette.customColors[use]);
  const pending = useRef<string>(undefined);
  const choose = (color: string) => {
    pending.current = undefined;
    if (!apply(color)) return;
    recordRestyling();
    dispatch(setTavlonHistoryColor(color));
  };
  const closePalette = () => {
    hidePalette();
    if (pending.current) dispatch(setTavlonHistoryColor(pending.current));
    pending.current = undefined;
  };
  const onColorChange = (color: string) => {
    dispatch(setPaletteCustomColor({ [use]: color }));
    pending.current = apply(color) ? color : undefined;
  };
  const onPickerClick = async () => {
    closePalette();
    const color = await pickCanvasColor();
    if (!color) return;
    dispatch(setPaletteCustomColor({ [use]: color }));
    choose(color);
  };
  return {
    customColor,
    choose,
    closePalette,
    palette: { onColorChange, onAfterColorChange: recordRestyling, onPickerClick },
  };
}
