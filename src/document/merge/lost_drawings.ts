import type { Doc, JSONOpList } from 'ot-json1';
import { v4 as new_id } from 'uuid';
import { unique_numbered_name } from '../naming/unique_names.ts';
import type { ProjectDocument } from '../project_document.ts';

/**
 * Of a costume or a background that two people have drawn on at the same moment, one image stays. Gives the operations that
 * add what this user has drawn as another, right after it: `base` is without the own edits, `mine` with them, and `joined` has
 * those of the others, too. An image without a URL is only here.
 */
export function lost_drawings(base: ProjectDocument, mine: ProjectDocument, joined: ProjectDocument): JSONOpList[] {
  if (base.theatre.styles === mine.theatre.styles) return [];
  const { actors, scenes, styles } = joined.theatre;
  const names_of = (ids: string[]) => ids.map((id) => ({ name: styles[id]?.name ?? '' }));
  const added_to = (kind: 'actors' | 'scenes', owner: { id: string; styles: string[] }) =>
    // From the last on: the places of those before stay the same.
    owner.styles.toReversed().flatMap((id, from_end): JSONOpList[] => {
      const [old, own, left] = [base, mine, joined].map(({ theatre }) => theatre.styles[id]);
      if (!own?.url || !left || own.url === old?.url || own.url === left.url) return [];
      const added = { ...own, id: new_id(), name: unique_numbered_name(names_of(owner.styles), own.name) };
      return [
        ['theatre', 'styles', added.id, { i: added as unknown as Doc }],
        ['theatre', kind, owner.id, 'styles', owner.styles.length - from_end, { i: added.id }],
      ];
    });
  return [
    ...Object.values(actors).flatMap((actor) => added_to('actors', actor)),
    ...Object.values(scenes).flatMap((scene) => added_to('scenes', scene)),
  ];
}
