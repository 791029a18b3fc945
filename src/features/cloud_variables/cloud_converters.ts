/*
 * Turns the cloud blocks into JavaScript or Python source. One converter usually serves both
 * languages: it reads the block's fields and inputs through the reader, whose pick takes the
 * JavaScript variant first and the Python one second. Blocks that work on an existing list reuse
 * the shared list operations, which are given a function that finds the cloud list's name.
 */
import { list_operations } from '#blocks/generators/categories/list_operations.ts';
import { change_by } from '#blocks/generators/categories/variables.ts';
import {
  type BlockReader,
  bare_call,
  type ConverterTable,
  quoted_field,
  reporter,
  statement_as_value,
} from '#blocks/generators/converter_table.ts';
import { js } from '#blocks/generators/javascript_generator.ts';
import { cloud_variable_name } from '#blocks/generators/project_names.ts';
import { py } from '#blocks/generators/python_generator.ts';
import { statement_call } from '#blocks/generators/text_builders.ts';

const name = (read: BlockReader, fallback = '') => cloud_variable_name(read.field('VAR'), fallback);
/**
 * A field holding '?' is passed on as it is and not looked up as a variable id.
 */
const variable = (read: BlockReader, field_name = 'VAR') =>
  read.field(field_name) === '?' ? '?' : cloud_variable_name(read.field(field_name));

const MISSING_LIST = 'CloudList';
/**
 * The fallback depends on the language: an empty array literal in JavaScript, the name CloudList
 * in Python.
 */
export const cloud_list = (read: BlockReader) => name(read, read.pick('[]', MISSING_LIST));
const operations = list_operations(cloud_list, MISSING_LIST);

export const cloud_converters: ConverterTable = {
  cloud_variables_get: (read) => read.atom(variable(read)),
  // The binding strength handed to the input differs by language, as the two generators have their
  // own order tables.
  cloud_variables_set: (read) =>
    `${variable(read)} = ${read.input('VALUE', 0, read.pick(js.ORDER_ASSIGNMENT, py.ORDER_MEMBER))};\n`,
  change_cloud_variable: (read) => `${change_by(variable(read, 'valname'), read)};\n`,
  // An empty name makes the whole result an empty string, so the block adds no code. Otherwise the
  // value of FUNC becomes the beginning of the called function's name.
  show_hide_cloud_variable: (read) =>
    name(read) && `${statement_call(`${read.field('FUNC')}_cloud_variable`, [name(read)])}\n`,
  username_get: { js: bare_call('get_username'), py: reporter('get_username') },
  user_id_get: { js: bare_call('get_user_id'), py: reporter('get_user_id') },
  connected_users_get: statement_as_value('get_connected_users'),
  // Unlike the converter above, this one writes the call even when the name is empty.
  show_ranking: (read) => `${statement_call('show_ranking', [name(read)])}\n`,
  hide_ranking: () => `${statement_call('hide_ranking')}\n`,
  is_ranking_show_hide: statement_as_value('ranking_status', quoted_field('VAL')),

  // For an item 5, 'first' gives unshift(5) or insert(0, 5); any other position gives push(5) or
  // append(5).
  cloud_lists_append(read) {
    const item = read.input('VALUE', 0);
    const call =
      read.field('POS') === 'first'
        ? read.pick(`unshift(${item})`, `insert(0, ${item})`)
        : read.pick(`push(${item})`, `append(${item})`);
    return `${cloud_list(read)}.${call}\n`;
  },
  cloud_lists_insert_value: operations.insert_value,
  cloud_lists_delete: operations.delete,
  cloud_lists_replace: operations.replace,
  cloud_lists_get_value: operations.get_value,
  cloud_lists_length: operations.length,
  cloud_lists_is_exist: operations.is_exist,
  cloud_lists_index_of: operations.index_of,
  show_hide_cloud_list: (read) =>
    statement_call(`${read.field('FUNC')}_cloud_list`, [name(read, read.pick('List', MISSING_LIST))]),
};
