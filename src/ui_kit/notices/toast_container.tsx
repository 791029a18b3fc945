import './toast.css';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { ToastItem } from './toast_item.tsx';
import { remove_toast } from './toast_state.ts';

/** The toasts of the store, at the top of the window. */
export function ToastContainer() {
  const toasts = useAppSelector((state) => state.toast_state.toasts);
  const theme = useAppSelector((state) => state.common_state.theme);
  const dispatch = useDispatch();
  return (
    <div className="toasts">
      {toasts.map((toast) => (
        <ToastItem key={toast.id} toast={toast} theme={theme} remove={() => dispatch(remove_toast(toast.id))} />
      ))}
    </div>
  );
}
