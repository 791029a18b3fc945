import { is_identifier_name } from '#document/naming/name_rules.ts';

const BANNED = ['函数', '函數', 'function'];

/** What is wrong with a name, as a message id; nothing when it can be used. */
function check_name(name: string, taken: string[], errors: { empty: string; taken: string }): string | undefined {
  if (!name) return `name_util/${errors.empty}`;
  if (taken.includes(name)) return `name_util/${errors.taken}`;
  if (/^[\d_]/.test(name)) return 'name_util/invalid_first_char';
  return is_identifier_name(name) ? undefined : 'name_util/invalid_name';
}

export const check_procedure_name = (name: string, taken: string[]) =>
  check_name(name, taken, { empty: 'empty_procedure_name', taken: 'procedure_name_exists' }) ??
  (BANNED.includes(name) ? 'name_util/banned_function_name' : undefined);

export const check_parameter_name = (name: string, taken: string[]) =>
  check_name(name, taken, { empty: 'empty_parameter_name', taken: 'parameter_already_exists' });
