import { useAppSelector } from '#app/store/app_store.ts';
import type { ToastPayload } from '#app/store/toast_state.ts';
import { Snackbar } from '#ui_kit/notices/snackbar.tsx';
import type { SnackbarPayload } from '#ui_kit/notices/snackbar_state.ts';
import { ToastItem } from '#ui_kit/notices/toast_item.tsx';

const toasts: ToastPayload[] = [
  { type: 'success', content: 'project/save_success' },
  { type: 'error', content: 'save_fail_dialog/error', btn: { text: 'save_fail/retry', on_click: () => {} } },
  { type: 'loading', content: 'wait_for_saving' },
  { type: 'progress', progress: 65, content: 'wait_for_saving' },
  { type: 'custom', vxicon_props: { id: '#iconicn_team', size: 20 }, content: 'project/save_success' },
];
const snackbars: SnackbarPayload[] = [
  { type: 'common', title: 'upload_error/upload_fail', content: 'backpack/notice/tpxp_limit' },
  { type: 'save', content: 'save_snackbar/timed_auto_save_info' },
];
const stay = () => {};

/** Notices as they look while they are read. */
export function NoticeSamples() {
  const theme = useAppSelector((state) => state.common_state.theme);
  return (
    <section className="samples">
      <div className="group">
        <h3>Toasts</h3>
        {toasts.map((toast) => (
          <ToastItem
            key={toast.type}
            toast={{ ...toast, id: '', key: '', timeout: false }}
            theme={theme}
            close={stay}
            remove={stay}
          />
        ))}
      </div>
      <div className="group">
        <h3>Longer notices</h3>
        {snackbars.map((snackbar) => (
          <Snackbar key={snackbar.type} snackbar={{ ...snackbar, id: '', timeout: false }} remove={stay} />
        ))}
      </div>
    </section>
  );
}
