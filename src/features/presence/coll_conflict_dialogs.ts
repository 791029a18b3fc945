import { get_intl } from '#app/i18n/intl.ts';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';
import { has_draft } from '#ui_kit/drafts.ts';

const text = (id: string, name = '') => get_intl().formatMessage({ id: `coll/${id}` }, { name });

function removal_text(name?: string) {
  if (has_draft()) return text('deleted/draft');
  return name === undefined ? text('deleted/by_friend') : text('deleted/tip', name);
}

let close_info: (() => void) | undefined;

export const coll_conflict_dialogs = {
  warning(on_ok: () => void) {
    const close = ZuiDialog.warning({
      top: 'center',
      title: text('delete_in_use/title'),
      content: text('delete_in_use/tip'),
      okText: text('delete_in_use/delete'),
      cancelText: text('cancel'),
      onCancel: () => close(),
      onEscape: () => close(),
      onOk() {
        close();
        on_ok();
      },
    });
  },

  /** One at a time: a deleted scene takes many things along. */
  info(name?: string) {
    close_info ??= ZuiDialog.info({
      top: 'center',
      title: text('deleted/title'),
      content: removal_text(name),
      okText: text('deleted/ok'),
      onOk() {
        close_info?.();
        close_info = undefined;
      },
    });
  },
};
