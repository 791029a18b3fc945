import { to_usual_width } from '#app/utils/texts.ts';
import { LETTERS } from '#document/naming/name_rules.ts';
import type { MaterialGroup } from './material_library.ts';

/** The end of a message id under "material_dialog/dialog/". */
export type NameError = '%empty_name' | '%illegal_name';

export const is_name_error = (name: string): name is NameError => name === '%empty_name' || name === '%illegal_name';

/** What the server calls the group that every user has. */
export const DEFAULT_GROUP_NAME = '我的分组';
const RESERVED_NAMES = [DEFAULT_GROUP_NAME, '我的分組', 'My Group'];

const FORBIDDEN = new RegExp(String.raw`[^${LETTERS}\w\s()（）-]`, 'gu');

function bump(name: string) {
  const [, stem, number] = name.match(/^(.*)-(\d+)$/s) ?? [];
  return number ? `${stem}-${BigInt(number) + 1n}` : `${name}-1`;
}

/** The name without forbidden characters and made unique, or a `NameError`. */
export function sanitize_group_name(typed: string, groups: MaterialGroup[], current_name?: string) {
  if (!typed) return '%empty_name';
  let name = to_usual_width(typed).replace(FORBIDDEN, '').trim();
  if (!name) return '%illegal_name';
  const taken = new Set(groups.map((group) => group.name.toUpperCase()));
  while (name !== current_name && (RESERVED_NAMES.includes(name) || taken.has(name.toUpperCase()))) name = bump(name);
  return name;
}
