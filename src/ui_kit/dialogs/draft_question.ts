import { find_draft } from '../drafts.ts';
import { close_confirm, show_confirm } from './show_confirm.ts';

/** Saving would not keep what is in an open painter, recorder or AI lab, so that is asked about first. */
export function after_draft_question(go_on: () => void) {
  const draft = find_draft();
  if (!draft) return go_on();
  const discard = () => {
    close_confirm();
    go_on();
  };
  show_confirm({
    title: 'draft/title',
    tip: `draft/${draft}`,
    disable_close_btn: true,
    // Nothing brings a lost drawing back.
    on_enter: close_confirm,
    btn_left: { text: 'draft/keep', is_cancel: true, callback: close_confirm },
    btn_right: { text: 'draft/discard', type: 'danger', callback: discard },
  });
}
