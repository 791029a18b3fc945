import { create_action, create_reducer } from '#app/store/actions.ts';

type Tooltip = {
  /** Pixels from the page's top left. */
  x: number;
  y: number;
  text: string;
  /** Class that gives the tooltip its look. */
  type?: string;
};

export const show_tooltip = create_action<Tooltip>('tavlon/tooltip/show');
export const hide_tooltip = create_action('tavlon/tooltip/hide');

export const tooltip_state = create_reducer<Tooltip & { is_show: boolean }>(
  { is_show: false, x: 0, y: 0, text: '' },
  (on) => {
    on(show_tooltip, (_, { x, y, text, type }) => ({ is_show: true, x, y, text, type }));
    on(hide_tooltip, (state) => ({ ...state, is_show: false }));
  },
);
