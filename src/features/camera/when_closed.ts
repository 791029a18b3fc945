import { app_store, type RootState } from '#app/store/app_store.ts';

/** Resolves once an overlay has closed, in a later task: it is unmounted by then, and can open afresh. */
export const when_closed = (is_shown: (state: RootState) => boolean) =>
  new Promise<void>((resolve) => {
    const unsubscribe = app_store.subscribe(() => {
      if (is_shown(app_store.get_state())) return;
      unsubscribe();
      setTimeout(resolve);
    });
  });
