import { app_store } from './app_store.ts';
import { close_dialog, show_dialog } from './dialog_state.ts';

/** Shows a dialog and waits until it is gone. The signal takes it away. */
export function show_until_closed(dialog_type: string, signal?: AbortSignal) {
  return new Promise<void>((resolve) => {
    const close = () => app_store.dispatch(close_dialog({ dialog_type }));
    app_store.dispatch(show_dialog({ dialog_type }));
    const unsubscribe = app_store.subscribe(() => {
      if (app_store.get_state().dialog_state.display[dialog_type]) return;
      unsubscribe();
      signal?.removeEventListener('abort', close);
      resolve();
    });
    signal?.addEventListener('abort', close);
    if (signal?.aborted) close();
  });
}
