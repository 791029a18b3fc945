import { createContext, useContext, useSyncExternalStore } from 'react';
import type { DialogSession } from '../dialog/dialog_session.ts';
import type { DialogState } from '../dialog/dialog_store.ts';

export const SessionContext = createContext<DialogSession | undefined>(undefined);

export function useSession() {
  const session = useContext(SessionContext);
  if (!session) throw new Error('This belongs inside the material dialog.');
  return session;
}

/** Renders again when the selected value changes, so the selector must not build a new object. */
export function useDialogState<Value>(select: (state: DialogState) => Value) {
  const { store } = useSession();
  return useSyncExternalStore(store.subscribe, () => select(store.get()));
}
