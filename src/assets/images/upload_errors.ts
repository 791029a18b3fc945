import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { about_files, show_file_notice } from '#ui_kit/notices/show_file_notice.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';

/** What can be chosen there; where a file is dropped, projects can be, too. */
const CHOOSER_TYPES = {
  styles: 'jpg jpeg png bmp svg gif',
  sprites: 'jpg jpeg png bmp svg gif tpxp4 tpxp',
};
type UploadSource = keyof typeof CHOOSER_TYPES | 'drop';

type UploadErrorKind = 'pyfile_error' | 'too_large' | 'type_error' | 'file_error' | 'invalid_gif' | 'network_error';

function notice_of(error: UploadErrorKind, file_count: number, source: UploadSource, names: string[]) {
  if (error === 'network_error') return show_file_notice('upload_error/upload_fail', 'bad_network_notice', names);
  if (error === 'invalid_gif') return show_toast({ content: 'drag_shadow/invalid_gif', type: 'error' });
  if (error === 'type_error' && source !== 'drop') {
    const { formatMessage } = get_intl();
    const title = formatMessage({ id: 'files/upload/type_error_title' });
    const types = formatMessage({ id: 'files/upload/allowed_types' }, { types: CHOOSER_TYPES[source] });
    const content = about_files(names, types);
    return show_snackbar({ title, content, disable_intl: true, type: 'common' });
  }
  const text = error === 'too_large' ? `${file_count > 1 ? 'multi' : 'single'}_too_large` : error;
  return show_file_notice(`files/upload/${text}_title`, `files/upload/${text}_content`, names);
}

/** Tells why files of one upload were left out: each reason once, however many files it holds for. */
export function make_upload_errors(file_count: number, source: UploadSource = 'styles') {
  const shown = new Set<UploadErrorKind>();
  return (reason: UploadErrorKind, names: string[] = []) => {
    // Only a drop tells a broken GIF from other broken files.
    const error = reason === 'invalid_gif' && source !== 'drop' ? 'file_error' : reason;
    if (shown.has(error)) return;
    shown.add(error);
    app_store.dispatch(notice_of(error, file_count, source, names));
  };
}
export type ShowUploadError = ReturnType<typeof make_upload_errors>;
