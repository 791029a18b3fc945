import { create_action, create_reducer } from '#app/store/actions.ts';
import type { UsersTooltip } from '#document/editor_parts.ts';

export const update_ot_users_tooltip = create_action<UsersTooltip>('ot/users_tooltip/show');
export const hide_ot_users_tooltip = create_action('ot/users_tooltip/hide');

/** Who is on the element under the pointer. */
export const ot_user_tooltip_state = create_reducer<UsersTooltip & { is_show: boolean }>(
  { is_show: false, x: 0, y: 0, user_list: [] },
  (on) => {
    on(update_ot_users_tooltip, (_, tooltip) => ({ ...tooltip, is_show: true }));
    on(hide_ot_users_tooltip, (state) => (state.is_show ? { ...state, is_show: false } : state));
  },
);
