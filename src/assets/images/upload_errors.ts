import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';

type UploadErrorKind = 'pyfile_error' | 'too_large' | 'type_error' | 'file_error' | 'invalid_gif';

function notice_of(error: UploadErrorKind, file_count: number) {
  if (error === 'invalid_gif') return show_toast({ content: 'drag_shadow/invalid_gif', type: 'error' });
  const text = error === 'too_large' ? `${file_count > 1 ? 'multi' : 'single'}_too_large` : error;
  return show_snackbar({
    title: `files/upload/${text}_title`,
    content: `files/upload/${text}_content`,
    type: 'common',
  });
}

/** Tells why files of one upload were left out: each reason once, however many files it holds for. */
export function make_upload_errors(file_count: number, source: 'chooser' | 'drop' = 'chooser') {
  const shown = new Set<UploadErrorKind>();
  return (reason: UploadErrorKind) => {
    // Only a drop tells a broken GIF from other broken files.
    const error = reason === 'invalid_gif' && source !== 'drop' ? 'file_error' : reason;
    if (shown.has(error)) return;
    shown.add(error);
    app_store.dispatch(notice_of(error, file_count));
  };
}
export type ShowUploadError = ReturnType<typeof make_upload_errors>;
