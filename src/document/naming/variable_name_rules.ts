import { download_file } from '#app/utils/files.ts';
import { list_item_text } from '../list_item_text.ts';
import { open_document } from '../open_document.ts';
import { increment_name_number, is_identifier_name } from './name_rules.ts';
import { MAX_NAME_LENGTH } from './unique_names.ts';

const VariableNameError = {
  NameInvalid: 'name_invalid',
  VariableExist: 'variable_exist',
  ListExist: 'list_Exist',
  FirstLetterInvalid: 'first_letter_invalid',
  LengthInvalid: 'length_invalid',
} as const;
type VariableNameError = (typeof VariableNameError)[keyof typeof VariableNameError];

/** What the dialogs that add a variable or list say of its name: message ids. */
export const error_map: Record<VariableNameError, string> = {
  name_invalid: 'dialog/add_variable_dialog/variable_name_invalid',
  variable_exist: 'dialog/add_variable_dialog/variable_exist',
  list_Exist: 'dialog/add_variable_dialog/list_exist',
  first_letter_invalid: 'dialog/add_variable_dialog/variable_name_first_letter_invalid',
  length_invalid: 'dialog/add_variable_dialog/variable_length_invalid',
};

/** What the panel says of a new name. */
export const rename_error_map: Record<VariableNameError, string> = {
  name_invalid: 'variable/variable_panel/variable_name_invalid',
  variable_exist: 'variable/variable_panel/variable_exist',
  list_Exist: 'variable/variable_panel/list_exist',
  first_letter_invalid: 'variable/variable_panel/variable_name_invalid',
  length_invalid: 'variable/variable_panel/variable_length_invalid',
};

/** What is wrong with the name of a new variable or list, or the empty text. Both kinds share one name space. */
export function variable_name_validator(
  name: string,
  is_variable: boolean,
  is_global: boolean,
  entity_id: string,
): VariableNameError | '' {
  if (!is_identifier_name(name)) {
    return /^[0-9_]/.test(name) ? VariableNameError.FirstLetterInvalid : VariableNameError.NameInvalid;
  }
  if (name.length > MAX_NAME_LENGTH) return VariableNameError.LengthInvalid;
  const rivals = [
    // A global name must be free everywhere, a local one where its owner can see it.
    ...Object.values(open_document().variables).filter(
      (variable) => is_global || variable.is_global || variable.current_entity === entity_id,
    ),
    ...Object.values(open_document().cloud_variables),
  ];
  if (!rivals.some((rival) => rival.name === name)) return '';
  return is_variable ? VariableNameError.VariableExist : VariableNameError.ListExist;
}

export function make_variable_name_unique(name: string, taken: string[]): string {
  let unique = name;
  while (taken.includes(unique)) unique = increment_name_number(unique);
  return unique;
}

/** Downloads the values of a list, one a line. */
export function export_list_to_txt_by_id(list_id: string | undefined, values: unknown[]) {
  if (!list_id) return;
  download_file(`${list_name(list_id)}.txt`, new Blob([list_file_text(values)], { type: 'text/txt,charset=UTF-8' }));
}

/** The byte order mark tells other programs that the file is UTF-8. */
export const list_file_text = (values: unknown[]) =>
  `\uFEFF${values.map((value) => list_item_text(value).replace(/[\r\n]+/g, ' ')).join('\n')}`;

const list_name = (id: string) =>
  open_document().variables[id]?.name ?? open_document().cloud_variables[id]?.name ?? 'default_cloud_variable';
