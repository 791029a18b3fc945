import { createContext, use, useSyncExternalStore } from 'react';
import type { LabSession } from '../lab_session.ts';

export const LabContext = createContext<LabSession | undefined>(undefined);

/** The model that is open in the lab. The component is drawn again when it changes. */
export function useLab() {
  const session = use(LabContext);
  if (!session) throw new Error('The lab is not open.');
  return { session, ...useSyncExternalStore(session.subscribe, () => session.state) };
}
