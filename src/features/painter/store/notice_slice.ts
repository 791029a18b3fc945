import { create_action, create_reducer } from '#app/store/actions.ts';

export type ToastRecord = {
  content: string;
  /** Milliseconds. */
  duration: number;
  /** An image's URL. */
  icon?: string;
  button?: { text: string; callback: () => void };
  isClosable?: boolean;
};

type LoadingState = {
  content: string;
  /** Milliseconds before anything shows; clicks are held off at once. */
  delay: number;
  /** Tells whoever clicks meanwhile why nothing happens. */
  toast: string;
  isClosable?: boolean;
};

type PainterNoticeState = { toastList: ToastRecord[]; loadingState?: LoadingState };

export const createToast = create_action<ToastRecord>('CREATE_TOAST');
export const deleteToast = create_action('DELETE_TOAST');
export const clearToasts = create_action('CLEAR_TOASTS');
export const showLoading = create_action<LoadingState>('SHOW_LOADING');
export const hideLoading = create_action('HIDE_LOADING');

export const notices = create_reducer<PainterNoticeState>({ toastList: [] }, (on) => {
  // Ten impatient clicks do not earn half a minute of the same notice.
  on(createToast, (state, toast) =>
    state.toastList.some(({ content }) => content === toast.content)
      ? state
      : { ...state, toastList: [...state.toastList, toast] },
  );
  on(deleteToast, (state) => ({ ...state, toastList: state.toastList.slice(1) }));
  on(clearToasts, (state) => ({ ...state, toastList: [] }));
  on(showLoading, (state, loadingState) => ({ ...state, loadingState }));
  on(hideLoading, (state) => ({ ...state, loadingState: undefined }));
});
