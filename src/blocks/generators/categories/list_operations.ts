/** What lists and cloud lists have in common. Blocks count items from 1, both languages from 0. */
import { type BlockReader, EMPTY_TEXT, input, type Row, type Text } from '../converter_table.ts';
import { js } from '../javascript_generator.ts';
import { py } from '../python_generator.ts';

/** `at_or_below_zero` writes the position of such an index, which counts from the end. */
function position(read: BlockReader, py_default: number, at_or_below_zero: (index: number) => string = String) {
  const code = read.input('INDEX', read.pick<string | number>(EMPTY_TEXT, py_default));
  const index = Number.parseInt(code, 10);
  if (Number.isNaN(index)) return `${code} - 1`;
  return index > 0 ? String(index - 1) : at_or_below_zero(index);
}

const item = input('VALUE', EMPTY_TEXT, 0);

/** `list` writes the list; `missing` is what it gives in Python when there is none. */
export function list_operations(list: Text, missing: string) {
  const last = (read: BlockReader) => `${list(read)}.length - 1`;
  const is_last = (read: BlockReader) => read.field('TYPE') === 'last';
  const place_before = (read: BlockReader) => position(read, 0, (index) => String(index + 1));
  const place = (read: BlockReader) => (is_last(read) ? read.pick(last(read), '-1') : position(read, 1));

  return {
    insert_value: {
      js: (read) => `${list(read)}.splice(${place_before(read)}, 0, ${item(read)});\n`,
      py: (read) => `${list(read)}.insert(${place_before(read)}, ${read.input('VALUE', 1)})\n`,
    },
    delete(read) {
      const name = list(read);
      if (is_last(read)) return `${name}.pop()${read.pick(';', '')}\n`;
      if (read.field('TYPE') === 'all') return read.pick(`${name}.splice(0);\n`, `${name}.clear()\n`);
      const python = name === missing ? `del ${name}\n` : `del ${name}[${place(read)}]\n`;
      return read.pick(`${name}.splice(${place(read)}, 1);\n`, python);
    },
    replace: {
      js: (read) => `${list(read)}.splice(${place(read)}, 1, ${item(read)});\n`,
      py: (read) => `${list(read)}[${place(read)}] = ${item(read)}\n`,
    },
    get_value(read) {
      const name = list(read);
      if (is_last(read)) return read.atom(`${name}[${place(read)}]`);
      const from_end = (index: number) => `${name}.length - ${Math.abs(index)}`;
      return read.call(`${name}[${position(read, 1, read.pick(from_end, undefined))}]`);
    },
    length: (read) => read.call(read.pick(`${list(read)}.length`, `len(${list(read)})`)),
    is_exist: {
      js: (read) => read.call(`${list(read)}.includes(${item(read)})`),
      py: (read) => [`${item(read)} in ${list(read)}`, py.ORDER_RELATIONAL],
    },
    index_of: (read) => [
      `${list(read)}.${read.pick('indexOf', 'index')}(${item(read)}) + 1`,
      read.pick(js.ORDER_ADDITION, py.ORDER_ADDITIVE),
    ],
  } satisfies Record<string, Row | { js: Row; py: Row }>;
}
