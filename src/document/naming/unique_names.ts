import { open_document } from '../open_document.ts';
import type { TheatreRecord } from '../project_document.ts';
import { increment_number_text } from './name_rules.ts';

export const MAX_NAME_LENGTH = 20;

const NUMBERED = /^(.*)\((\d+)\)$/s;

/** A name that no item has: "Cat", else "Cat(1)", "Cat(2)" and so on. */
export function unique_numbered_name(items: { name: string }[], name: string): string {
  const taken = new Set(items.map((item) => item.name));
  let unique = name;
  while (taken.has(unique)) {
    const [, start, digits] = NUMBERED.exec(unique) ?? [];
    unique = digits ? `${start}(${increment_number_text(digits)})` : `${unique}(1)`;
  }
  return unique;
}

/** As `unique_numbered_name`, but a number that would make the name too long is left out again. */
export function unique_numbered_name_capped(items: { name: string }[], name: string): string {
  const unique = unique_numbered_name(items, name);
  return unique.length > MAX_NAME_LENGTH ? (NUMBERED.exec(unique)?.[1] ?? unique) : unique;
}

/** The ids that the project still has a scene, an actor, a group or a style for. */
export function filter_existing_entity_ids(
  ids: string[],
  kind: 'scenes' | 'actors' | 'groups' | 'styles' | 'videos',
): string[] {
  const records: TheatreRecord[typeof kind] = open_document().theatre[kind];
  return ids.filter((id) => id in records);
}
