import eruda from 'eruda';
import { useEffect } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';

/** A console in the page, for tablets and other places whose browser has none. */
export function DebuggerContainer() {
  const state = useAppSelector(({ debugger_state }) => debugger_state);
  useEffect(() => {
    // In a shadow DOM its input would be no text field for the page: Ctrl+Z there would undo scripts.
    eruda.init({ tool: ['console'], useShadowDom: false });
    return () => eruda.destroy();
  }, []);
  // Its own button hides it. Each choice in the menu makes a new state, which shows it again.
  useEffect(() => {
    if (state.is_debug_mode) eruda.show();
  }, [state]);
  return null;
}
