import { quick_function, type RuntimeList } from '#vorn';
import { copy_list } from '../../copy_list.ts';
import { domain_error } from '../domain_error.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';

function as_list(value: unknown): RuntimeList {
  if (!Array.isArray(value)) throw domain_error('only_list_type_supported');
  return value;
}

/** Without an index the block means the last item or all; 0 and what is no number name nothing. */
const names_place = (index: unknown): index is number | undefined =>
  index === undefined || (typeof index === 'number' && index !== 0 && !Number.isNaN(index));

/** Where a splice finds the item: children count from 1, or from the end with -1. */
const place_of = (index: number) => (index > 0 ? index - 1 : index);

function delete_item(list: RuntimeList, type: unknown, index: number | undefined) {
  if (type === 'all') list.length = 0;
  else if (type === 'last') list.pop();
  else if (index !== undefined) list.splice(place_of(index), 1);
}

function insert_item(list: RuntimeList, index: number, value: unknown) {
  if (index <= -1 && index > -2) list.push(value);
  else list.splice(index > 0 ? index - 1 : index + 1, 0, value);
}

function get_item(value: unknown, type: unknown, INDEX: unknown): unknown {
  const list = as_list(value);
  const index = type === 'last' ? list.length : INDEX;
  if (typeof index !== 'number' || !Number.isFinite(index)) throw domain_error('invaild_list_index');
  const item = index === 0 ? undefined : list[index > 0 ? index - 1 : list.length + index];
  if (item === undefined || item === null) throw domain_error('lists_get_value_bad_index', { index });
  return item;
}

/** Lists are changed in place; their monitors are then told. */
export function list_domain_functions({ vorn }: FunctionParts): FunctionTable {
  const manager = vorn.get_runtime_manager();
  const data = vorn.get_runtime_data();

  function report(list: RuntimeList, entity_id: string) {
    const id = manager.get_list_id(list, entity_id);
    if (id === undefined) return;
    if (manager.is_entity_variable(id)) data.report_entity_list_updated(id, list, entity_id);
    else data.report_list_updated(id, list);
  }

  return {
    lists_get: quick_function(['VAR'], (id: string, interpreter_id: string, entity_id: string) =>
      manager.lists_get(id, interpreter_id, entity_id),
    ),
    lists_append: quick_function(['VAR', 'VALUE'], (VAR: unknown, value: unknown, _: string, entity_id: string) => {
      const list = as_list(VAR);
      list.push(value);
      report(list, entity_id);
    }),
    lists_delete({ VAR, TYPE, INDEX }, _interpreter_id, entity_id) {
      const list = as_list(VAR);
      if (!names_place(INDEX)) return;
      delete_item(list, TYPE, INDEX);
      report(list, entity_id);
    },
    lists_insert_value({ VAR, INDEX, VALUE }, _interpreter_id, entity_id) {
      const list = as_list(VAR);
      if (INDEX === undefined || !names_place(INDEX)) return;
      insert_item(list, INDEX, VALUE);
      report(list, entity_id);
    },
    lists_replace({ VAR, TYPE, INDEX, VALUE }, _interpreter_id, entity_id) {
      const list = as_list(VAR);
      if (!names_place(INDEX)) return;
      list.splice(TYPE === 'last' || INDEX === undefined ? list.length - 1 : place_of(INDEX), 1, VALUE);
      report(list, entity_id);
    },
    lists_copy({ TARGET, VALUE }, _interpreter_id, entity_id) {
      const target = as_list(TARGET);
      const items = copy_list(as_list(VALUE));
      target.length = 0;
      for (const item of items) target.push(item);
      report(target, entity_id);
    },
    lists_get_value: quick_function(['VAR', 'TYPE', 'INDEX'], get_item),
    lists_length: quick_function(['VAR'], (list: unknown) => as_list(list).length),
    lists_index_of: quick_function(
      ['VAR', 'VALUE'],
      (list: unknown, value: unknown) => as_list(list).indexOf(value) + 1,
    ),
    lists_is_exist: quick_function(
      ['VAR', 'VALUE'],
      (list: unknown, value: unknown) => as_list(list).indexOf(value) >= 0,
    ),
  };
}
