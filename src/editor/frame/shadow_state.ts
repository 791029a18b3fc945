import { create_action, create_reducer } from '#app/store/actions.ts';

export const show_shadow = create_action('tavlon/cloud/show_shadow');
export const hide_shadow = create_action('tavlon/cloud/hide_shadow');

/** The places that take files are shown while files are dragged over the editor. */
export const shadow_state = create_reducer({ is_show_shadow: false }, (on) => {
  on(show_shadow, () => ({ is_show_shadow: true }));
  on(hide_shadow, () => ({ is_show_shadow: false }));
});
