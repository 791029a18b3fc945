import { create_action, create_reducer } from '#app/store/actions.ts';
import { isSameColor, toHex } from './colors.ts';

const MAX_HISTORY_COLORS = 8;

/** An eyedropper pick that is going on. It ends with a colour, or with the empty text. */
type ColorPick = { finish: (color: string) => void };

type PainterPaletteState = {
  currentThemeIndex: number;
  currentFillColor: string;
  /** The colours last mixed or picked. */
  customColors: { fill?: string; stroke?: string };
  /** Newest first. */
  historyColorList: string[];
  colorPick?: ColorPick;
};

export const setPaletteCurrentThemeIndex = create_action<number>('SET_PALETTE_CURRENT_THEME_INDEX');
export const setPaletteCurrentFillColor = create_action<string>('SET_PALETTE_CURRENT_FILL_COLOR');
export const setPaletteCustomColor = create_action<PainterPaletteState['customColors']>('SET_PALETTE_CUSTOM_COLOR');
export const setPaletteColorPick = create_action<ColorPick | undefined>('SET_PALETTE_COLOR_PICK');
export const setTavlonHistoryColor = create_action<string>('SET_TAVLON_HISTORY_COLOR_LIST');
export const setInitialTavlonHistoryColorList = create_action<string[]>('SET_INITIAL_TAVLON_HISTORY_COLOR_LIST');

const initial: PainterPaletteState = {
  currentThemeIndex: 0,
  currentFillColor: '#6C5CDB',
  customColors: {},
  historyColorList: [],
};

export const palette = create_reducer(initial, (on) => {
  on(setPaletteCurrentThemeIndex, (state, currentThemeIndex) => ({ ...state, currentThemeIndex }));
  on(setPaletteCurrentFillColor, (state, currentFillColor) => ({ ...state, currentFillColor }));
  on(setPaletteCustomColor, (state, colors) => ({ ...state, customColors: { ...state.customColors, ...colors } }));
  on(setPaletteColorPick, (state, colorPick) => ({ ...state, colorPick }));
  on(setTavlonHistoryColor, (state, color) => {
    const others = state.historyColorList.filter((known) => !isSameColor(known, color));
    return { ...state, historyColorList: [toHex(color), ...others].slice(0, MAX_HISTORY_COLORS) };
  });
  // They come from a project file, and end up in style sheets.
  on(setInitialTavlonHistoryColorList, (state, colors) => ({
    ...state,
    historyColorList: [...new Set(colors.map(toHex))].slice(0, MAX_HISTORY_COLORS),
  }));
});
