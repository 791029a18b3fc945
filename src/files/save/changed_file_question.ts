import { get_intl } from '#app/i18n/intl.ts';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';

const TEXTS = 'project/client/changed_file';

/** The open project's file has been written by another program, window or computer: both versions may be wanted. */
export const ask_about_changed_file = (location: string) =>
  new Promise<'replace' | 'save_as' | 'cancel'>((answer) => {
    const text = (id: string) => get_intl().formatMessage({ id }, { location });
    const choose = (choice: Parameters<typeof answer>[0]) => () => {
      close();
      answer(choice);
    };
    const close = ZuiDialog.options({
      title: text(`${TEXTS}/title`),
      content: text(`${TEXTS}/tip`),
      cancelText: text('project_unsave/cancel'),
      secondaryText: text(`${TEXTS}/replace`),
      primaryText: text(`${TEXTS}/save_as`),
      onCancel: choose('cancel'),
      onEscape: choose('cancel'),
      onSecondary: choose('replace'),
      onPrimary: choose('save_as'),
    });
  });
