import { v4 as new_id } from 'uuid';
import { increment_name_number } from './name_rules.ts';

/** "song", else "song-1", "song-2" and so on. */
export function unique_dash_name(name: string, names: string[] = []): string {
  if (!name) throw new Error('illegal');
  let unique = name;
  while (names.includes(unique)) unique = increment_name_number(unique, '-');
  return unique;
}

export const new_id_and_unique_name = (
  name: string,
  existing: Record<string, { name: string }>,
): [id: string, name: string] => [
  new_id(),
  unique_dash_name(
    name,
    Object.values(existing).map((item) => item.name),
  ),
];
