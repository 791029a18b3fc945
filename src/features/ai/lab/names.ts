import { to_usual_width } from '#app/utils/texts.ts';
import { LETTERS } from '#document/naming/name_rules.ts';
import { unique_numbered_name } from '#document/naming/unique_names.ts';

export const MAX_NAME_LENGTH = 10;

const FORBIDDEN = new RegExp(String.raw`[^${LETTERS}\d\s()（）_-]`, 'gu');

/** The name that a typed text gives, and what the user is told about it. */
type CheckedName = { name: string; notice?: { id: string; type: 'error' | 'success' } };

export function sanitize_lab_name(typed: string, previous: string, taken: readonly string[] = []): CheckedName {
  const trimmed = to_usual_width(typed).trim();
  // An imported name may hold signs that cannot be typed; leaving it alone keeps them.
  if (typed === previous) return { name: previous };
  if (!trimmed) return { name: previous, notice: { id: 'please_enter_name', type: 'error' } };
  const kept = trimmed.replace(FORBIDDEN, '').trim();
  if (!kept) return { name: previous, notice: { id: 'illegal_name', type: 'error' } };
  const name = kept === previous ? kept : unique_name(kept, taken);
  return kept === trimmed ? { name } : { name, notice: { id: 'illegal_charaters_are_deleted', type: 'success' } };
}

export const unique_name = (name: string, taken: readonly string[]) =>
  unique_numbered_name(
    taken.map((one) => ({ name: one })),
    name,
  );

/** The base with the smallest number that stands after it in none of the names. */
export function default_numbered_name(base: string, names: readonly string[]) {
  const used = names.map((name) => Number.parseInt(name.split(base)[1] ?? '', 10));
  let number = 1;
  while (used.includes(number)) number++;
  return base + number;
}
