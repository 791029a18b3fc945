import { create_action, create_reducer } from '#app/store/actions.ts';

export type PaletteState = {
  show: boolean;
  /** Where the palette opens, in pixels of the page. */
  top: number;
  left: number;
  /** Takes the picked colour; null gives back the colour from before. */
  select_color: (color: string | null) => void;
  default_color: string;
  dispose_callback: () => void;
};

export const show_palette = create_action<PaletteState>('tavlon/show_palette');
export const hide_palette = create_action('tavlon/hide_palette');

const do_nothing = () => {};
const closed: PaletteState = {
  show: false,
  top: 0,
  left: 0,
  select_color: do_nothing,
  default_color: '',
  dispose_callback: do_nothing,
};

/** Where the colour palette of the blocks' colour fields is open, and whom it serves. */
export const palette_state = create_reducer<PaletteState>({ ...closed, default_color: '#000000' }, (on) => {
  on(show_palette, (_, { show, top, left, select_color, default_color, dispose_callback }) => ({
    show,
    top,
    left,
    select_color,
    default_color,
    dispose_callback,
  }));
  on(hide_palette, () => closed);
});
