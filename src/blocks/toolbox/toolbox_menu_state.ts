import { create_action, create_reducer } from '#app/store/actions.ts';

type ToolboxMenu = {
  /** Pixels from the page's top left. */
  x: number;
  y: number;
  current_category_name: string;
};

export const show_toolbox_menu = create_action<ToolboxMenu>('tavlon/toolbox_menu/show_toolbox_menu');
export const hide_toolbox_menu = create_action('tavlon/toolbox_menu/hide_toolbox_menu');

const hidden = { is_show: false, x: 0, y: 0, current_category_name: '' };

/** The menu of a toolbox category, opened by a right click on it. */
export const toolbox_menu_state = create_reducer<ToolboxMenu & { is_show: boolean }>(hidden, (on) => {
  on(show_toolbox_menu, (_, { x, y, current_category_name }) => ({ is_show: true, x, y, current_category_name }));
  on(hide_toolbox_menu, () => hidden);
});
