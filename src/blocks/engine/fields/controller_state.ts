import { create_action, create_reducer } from '#app/store/actions.ts';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';
import type { InlineControllerDetail } from './choose_inline_controller.ts';

export type ShownController = Pick<WidgetRequest, 'position' | 'block_info'> & {
  controller: InlineControllerDetail;
  /** The number in the field. */
  value: number;
  /** Shows a number in the field; it is kept only when the hand lets go. */
  set_value(value: number, is_final: boolean): void;
};

export const action_show_controller = create_action<ShownController>('tavlon/show_controller');
export const action_hide_controller = create_action('tavlon/hide_controller');
/** The field has another number. */
export const action_set_controller_value = create_action<number>('tavlon/set_controller_value');

/** The dial or slider beside the number that is being edited. */
export const controller_state = create_reducer<{ shown: ShownController | null }>({ shown: null }, (on) => {
  on(action_show_controller, (_, shown) => ({ shown }));
  on(action_hide_controller, () => ({ shown: null }));
  on(action_set_controller_value, ({ shown }, value) => ({ shown: shown && { ...shown, value } }));
});
