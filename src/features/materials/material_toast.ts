import { app_store } from '#app/store/app_store.ts';
import { show_toast, type ToastPayload } from '#app/store/toast_state.ts';

const TIMEOUT = 2000;

export function show_material_toast(
  content: string,
  type: 'success' | 'error' | 'notice',
  content_value?: ToastPayload['content_value'],
) {
  app_store.dispatch(show_toast({ content, type, content_value, timeout: TIMEOUT }));
}

export const show_material_request_error = (status = 0) =>
  show_material_toast(status >= 500 ? 'server_error_tips' : 'disconnect_tips', 'error');

export const show_frame_limit = () => show_material_toast('material_dialog/toast/painter_frame_limit', 'notice');
