import type { BlockDataJson } from '#plyk';
import { strip_name_chars } from '../naming/name_rules.ts';

/** The broadcast names that scripts send and wait for, in block order. */
export const names_in_scripts = (scripts: BlockDataJson): string[] => [
  ...new Set(
    Object.values(scripts.blocks).flatMap(({ type, fields }) =>
      type === 'broadcast_input' && fields.MESSAGE ? fields.MESSAGE : [],
    ),
  ),
];

/** The same of blocks that are about to be pasted. */
export const names_in_xml = (blocks: Element): string[] => [
  ...new Set(
    [...blocks.getElementsByTagName('field')]
      .filter((field) => field.getAttribute('name') === 'MESSAGE')
      .flatMap((field) => field.textContent || []),
  ),
];

/** What is wrong with a new name for the scene that has these, as a message id. */
export function check_broadcast_name(typed: string, names: string[]): string | undefined {
  if (names.includes(typed)) return 'dialogs/new_broadcast_dialog/name_error/existed';
  if (!typed.trim()) return 'dialogs/new_broadcast_dialog/name_error/characters_cannnot_be_all_space';
  if (strip_name_chars(typed) !== typed) return 'dialogs/new_broadcast_dialog/name_error/invalid';
  return undefined;
}
