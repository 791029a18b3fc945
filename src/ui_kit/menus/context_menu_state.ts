import { create_action, create_reducer } from '#app/store/actions.ts';
import type { IntlMenuEntry } from './intl_menu.tsx';
import type { MenuPlace } from './menu_place.ts';

/** The place counts in pixels from the page's top left. */
type ContextMenuState = MenuPlace & {
  is_show: boolean;
  menu_items: IntlMenuEntry[];
  check_type: 'bar' | 'tick';
  /** The page around the menu stays usable; a press there closes the menu. */
  enable_mouse_event: boolean;
};

type ContextMenuPayload = MenuPlace &
  Pick<ContextMenuState, 'menu_items'> &
  Partial<Pick<ContextMenuState, 'check_type' | 'enable_mouse_event'>>;

export const show_context_menu = create_action<ContextMenuPayload>('tavlon/context_menu/show');
export const hide_context_menu = create_action('tavlon/context_menu/hide');

const initial: ContextMenuState = {
  is_show: false,
  x: 0,
  y: 0,
  menu_items: [],
  check_type: 'bar',
  enable_mouse_event: false,
};

export const context_menu_state = create_reducer(initial, (on) => {
  on(show_context_menu, (state, payload) => ({
    ...state,
    x_end: undefined,
    y_end: undefined,
    enable_mouse_event: false,
    ...payload,
    is_show: true,
  }));
  on(hide_context_menu, (state) => ({ ...state, is_show: false }));
});
