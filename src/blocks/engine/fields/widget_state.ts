import { create_action, create_reducer } from '#app/store/actions.ts';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';

export const action_show_widget = create_action<WidgetRequest>('tavlon/show_widget');
export const action_hide_widget = create_action('tavlon/hide_widget');

/** What a field of a block asked to be edited with: a menu, the keyboard or the piano. */
export const widget_state = create_reducer<{ request: WidgetRequest | null }>({ request: null }, (on) => {
  on(action_show_widget, (_, request) => ({ request }));
  on(action_hide_widget, () => ({ request: null }));
});
