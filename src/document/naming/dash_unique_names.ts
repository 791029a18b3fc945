import { increment_name_number } from './name_rules.ts';

/** "song", else "song-1", "song-2" and so on. */
export function unique_dash_name(name: string, names: string[] = []): string {
  if (!name) throw new Error('illegal');
  let unique = name;
  while (names.includes(unique)) unique = increment_name_number(unique, '-');
  return unique;
}
