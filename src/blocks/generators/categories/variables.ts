import { type BlockReader, type ConverterTable, EMPTY_TEXT } from '../converter_table.ts';
import { js } from '../javascript_generator.ts';
import { variable_name } from '../project_names.ts';
import { statement_call } from '../text_builders.ts';
import { list_operations } from './list_operations.ts';

export const variable = (read: BlockReader, field_name = 'VAR') => variable_name(read.field(field_name, '?'), 'any');

/** `name = name + amount`, without an end. */
export function change_by(name: string, read: BlockReader) {
  const amount = read.input('n', EMPTY_TEXT);
  const sign = read.field('method') === 'decrease' ? '-' : '+';
  return `${name} = ${name} ${sign} ${Number(amount) > 0 ? amount : `(${amount})`}`;
}

export const variable_converters: ConverterTable = {
  variables_get: { js: (read) => read.atom(variable(read)) },
  variables_set: { js: (read) => `${variable(read)} = ${read.input('VALUE', 0, js.ORDER_ASSIGNMENT)};\n` },
  change_variable: (read) => `${change_by(variable(read, 'valname'), read)}${read.pick(';', '')}\n`,
  show_hide_variable: (read) => statement_call(`${read.field('FUNC')}_variable`, [variable(read)]),
};

const MISSING_LIST = 'List';

function list(read: BlockReader, input_name = 'VAR') {
  const code = read.input(input_name);
  return read.pick(['', '?', EMPTY_TEXT].includes(code) ? '[]' : code, code || MISSING_LIST);
}

export function list_name(read: BlockReader) {
  const id = read.field('VAR', '?');
  return id === '?' ? '' : variable_name(id, 'list');
}

const operations = list_operations(list, MISSING_LIST);

export const list_converters: ConverterTable = {
  lists_get: (read) => read.atom(list_name(read)),
  lists_append: {
    js: (read) => `${list(read)}.push(${read.input('VALUE', EMPTY_TEXT)});\n`,
    py: (read) => `${list(read)}.append(${read.input('VALUE', 0)})\n`,
  },
  lists_insert_value: operations.insert_value,
  lists_delete: operations.delete,
  lists_replace: operations.replace,
  lists_copy: {
    js: (read) => `${list(read, 'TARGET')} = ${list(read, 'VALUE')}.concat();\n`,
    py: (read) => statement_call('concat', [list(read, 'TARGET'), list(read, 'VALUE')]),
  },
  lists_get_value: operations.get_value,
  lists_length: operations.length,
  lists_is_exist: operations.is_exist,
  lists_index_of: operations.index_of,
  show_hide_list: (read) =>
    statement_call(`${read.field('FUNC')}_${read.pick('array', 'list')}`, [list_name(read) || "' '"]),
};
