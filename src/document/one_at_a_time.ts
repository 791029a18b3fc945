import { open_project_signal } from './project_info.ts';

/** A second click while the first one's work is under way does nothing, unless another project has been opened. */
export function one_at_a_time<A extends unknown[]>(work: (...args: A) => Promise<unknown>) {
  let busy_with: AbortSignal | undefined;
  return async (...args: A) => {
    const project = open_project_signal();
    if (busy_with === project) return;
    busy_with = project;
    try {
      await work(...args);
    } finally {
      if (busy_with === project) busy_with = undefined;
    }
  };
}
