import { useEffect } from 'react';

type DraftKind = 'drawing' | 'music' | 'recording' | 'model' | 'list';

/** Work in an open painter, recorder, AI lab or list, which the project does not hold yet and no save would keep. */
const drafts = new Map<() => boolean, DraftKind>();

/** What would be lost now, if anything. */
export const find_draft = () => [...drafts].find(([holds_work]) => holds_work())?.[1];

export const has_draft = () => find_draft() !== undefined;

/** While the component is mounted, `holds_work` tells whether closing it would lose something. */
export function useDraft(kind: DraftKind, holds_work: () => boolean) {
  useEffect(() => {
    drafts.set(holds_work, kind);
    return () => void drafts.delete(holds_work);
  }, [kind, holds_work]);
}
