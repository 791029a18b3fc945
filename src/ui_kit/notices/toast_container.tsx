import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { hide_toast, remove_toast } from '#app/store/toast_state.ts';
import { ToastItem } from './toast_item.tsx';

/** The toasts of the store, at the top of the window. */
export function ToastContainer() {
  const toasts = useAppSelector((state) => state.toast_state.toasts);
  const theme = useAppSelector((state) => state.common_state.theme);
  const dispatch = useDispatch();
  return (
    <div className="toasts">
      {toasts.map((toast) => (
        <ToastItem
          key={toast.key}
          toast={toast}
          theme={theme}
          close={() => dispatch(hide_toast(toast.id))}
          remove={() => dispatch(remove_toast(toast.id))}
        />
      ))}
    </div>
  );
}
