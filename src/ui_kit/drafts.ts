import { useEffect } from 'react';

/** Work in an open painter, recorder or AI lab, which the project does not hold yet and no save would keep. */
const drafts = new Set<() => boolean>();

export const has_draft = () => [...drafts].some((holds_work) => holds_work());

/** While the component is mounted, `holds_work` tells whether closing it would lose something. */
export function useDraft(holds_work: () => boolean) {
  useEffect(() => {
    drafts.add(holds_work);
    return () => void drafts.delete(holds_work);
  }, [holds_work]);
}
