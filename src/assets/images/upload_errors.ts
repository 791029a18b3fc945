import { app_store } from '#app/store/app_store.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';

export type UploadError = 'pyfile_error' | 'single_too_large' | 'multi_too_large' | 'type_error' | 'file_error';

/** Tells why files of one upload were left out: each reason once, however many files it holds for. */
export function make_upload_errors() {
  const shown = new Set<UploadError>();
  return (error: UploadError) => {
    if (shown.has(error)) return;
    shown.add(error);
    const texts = { title: `files/upload/${error}_title`, content: `files/upload/${error}_content` };
    app_store.dispatch(show_snackbar({ ...texts, type: 'common' }));
  };
}
export type ShowUploadError = ReturnType<typeof make_upload_errors>;
