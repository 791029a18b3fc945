import { block, holding, number, type Parts, type Socket, socket } from './block_xml.ts';
import type { Converter, Converters, SourceBlock } from './source_block.ts';

const of_variable =
  (type: string, cloud_type: string, parts: (id: string, source: SourceBlock) => Parts): Converter =>
  (source) => {
    const variable = source.variable('VARIABLE');
    return variable && block(variable.kind === 'cloud' ? cloud_type : type, parts(variable.record.id, source));
  };

const with_list_menu =
  (type: string, parts: Parts = {}): Converter =>
  (source) => {
    const list = source.variable('LIST');
    return list && block(type, { VAR: list.record.id, ...parts });
  };

const with_list_input =
  (type: string, parts: (source: SourceBlock) => Parts = () => ({})): Converter =>
  (source) => {
    const list = source.variable('LIST');
    return list && block(type, { VAR: socket('lists_get', { VAR: list.record.id }), ...parts(source) });
  };

const item = (source: SourceBlock) => ({ VALUE: source.value('ITEM') });

const append = with_list_input('lists_append', item);
const length = with_list_input('lists_length');

/** Scratch takes some words in place of a number. */
const word_for_place = (source: SourceBlock) => source.typed('INDEX');

function index(source: SourceBlock): Socket {
  const is_random = ['random', 'any'].includes(word_for_place(source) ?? '');
  const last = is_random && length(source);
  return last ? holding(block('random', { a: number(1), b: holding(last) })) : source.number('INDEX');
}

function place(source: SourceBlock, words = ['last']): Parts {
  const word = word_for_place(source);
  return word && words.includes(word) ? { TYPE: word } : { TYPE: 'first', INDEX: index(source) };
}

const insert = with_list_input('lists_insert_value', (b) => ({ INDEX: b.number('INDEX'), ...item(b) }));

const show_or_hide = (FUNC: string) =>
  of_variable('show_hide_variable', 'show_hide_cloud_variable', (VAR) => ({ FUNC, VAR }));

export const data_converters: Converters = {
  data_variable: of_variable('variables_get', 'cloud_variables_get', (VAR) => ({ VAR })),
  data_setvariableto: of_variable('variables_set', 'cloud_variables_set', (VAR, b) => ({
    VAR,
    VALUE: b.value('VALUE'),
  })),
  data_changevariableby: of_variable('change_variable', 'change_cloud_variable', (valname, b) => ({
    valname,
    method: 'increase',
    n: b.number('VALUE'),
  })),
  data_showvariable: show_or_hide('show'),
  data_hidevariable: show_or_hide('hide'),
  data_listcontents: with_list_menu('lists_get'),
  data_addtolist: append,
  data_deleteoflist: with_list_input('lists_delete', (b) => place(b, ['last', 'all'])),
  data_deletealloflist: with_list_input('lists_delete', () => ({ TYPE: 'all' })),
  data_insertatlist: (b) => (word_for_place(b) === 'last' ? append(b) : insert(b)),
  data_replaceitemoflist: with_list_input('lists_replace', (b) => ({ ...place(b), ...item(b) })),
  data_itemoflist: with_list_input('lists_get_value', place),
  data_itemnumoflist: with_list_input('lists_index_of', item),
  data_lengthoflist: length,
  data_listcontainsitem: with_list_input('lists_is_exist', item),
  data_showlist: with_list_menu('show_hide_list', { FUNC: 'show' }),
  data_hidelist: with_list_menu('show_hide_list', { FUNC: 'hide' }),
};
