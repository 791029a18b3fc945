import { create_action, create_reducer } from '#app/store/actions.ts';

type ErrorNotice = {
  /** A finished text. */
  error_string: string;
  /** Px from the left and the lower edge of the page. */
  left: number;
  bottom: number;
  /** The block at which it stands; empty for none. */
  block_id: string;
  /** There is a help page that says how to mend it. */
  show_more_info: boolean;
};

export const action_show_error = create_action<ErrorNotice>('tavlon/redo/show_error');
export const action_hide_error = create_action('tavlon/redo/hide_error');

const hidden = { show_error: false, error_string: '', left: 0, bottom: 0, block_id: '', show_more_info: false };

/** What went wrong in the program, told at the block. */
export const error_state = create_reducer<ErrorNotice & { show_error: boolean }>(hidden, (on) => {
  on(action_show_error, (_, notice) => ({ ...notice, show_error: true }));
  on(action_hide_error, () => hidden);
});
