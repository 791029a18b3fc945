import { to_usual_width } from '#app/utils/texts.ts';
import { unique_dash_name } from '#document/naming/dash_unique_names.ts';
import { LETTERS } from '#document/naming/name_rules.ts';
import type { LegalName } from './backpack_actions.ts';

const FORBIDDEN = new RegExp(`[^${LETTERS}\\w() -]`, 'gu');

/** The backpack's rule for names. Gives the message id of a refusal instead of a name. */
export function get_legal_name(typed: string, taken: string[] = []): LegalName | string {
  if (!typed.trim()) return 'backpack/move_to_group/empty_group_name';
  const name = to_usual_width(typed).replace(FORBIDDEN, '').trim();
  return name ? { name: unique_dash_name(name, taken), is_modified: name !== typed } : 'backpack/notice/illegal_input';
}
