import { app_store } from '#app/store/app_store.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';

type UploadErrorKind = 'pyfile_error' | 'too_large' | 'type_error' | 'file_error';

/** Tells why files of one upload were left out: each reason once, however many files it holds for. */
export function make_upload_errors(file_count: number) {
  const shown = new Set<UploadErrorKind>();
  return (error: UploadErrorKind) => {
    if (shown.has(error)) return;
    shown.add(error);
    const text = error === 'too_large' ? `${file_count > 1 ? 'multi' : 'single'}_too_large` : error;
    const texts = { title: `files/upload/${text}_title`, content: `files/upload/${text}_content` };
    app_store.dispatch(show_snackbar({ ...texts, type: 'common' }));
  };
}
export type ShowUploadError = ReturnType<typeof make_upload_errors>;
