import { open_project_signal } from './project_info.ts';

/** What the user has chosen, with the project that it is for: still being read or uploaded, so no document has it. */
const on_their_way = new Map<Promise<unknown>, AbortSignal>();

/** Until it has ended, whoever leaves the project is asked first. */
export function note_addition<T>(addition: Promise<T>): Promise<T> {
  on_their_way.set(addition, open_project_signal());
  const end = () => void on_their_way.delete(addition);
  addition.then(end, end);
  return addition;
}

const for_open_project = () => [...on_their_way].flatMap(([addition, project]) => (project.aborted ? [] : addition));

export const has_additions = () => for_open_project().length > 0;

/** Resolves when they are in the project, or the user knows why not. */
export async function additions_have_ended() {
  while (has_additions()) await Promise.allSettled(for_open_project());
}
