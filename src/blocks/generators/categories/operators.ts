import { type ConverterTable, EMPTY_TEXT, input, reporter, word_for } from '../converter_table.ts';
import { js } from '../javascript_generator.ts';
import { PythonGenerator, py } from '../python_generator.ts';
import { quote_plain, statement_call } from '../text_builders.ts';

const CONVERSIONS = new Map([
  ['number', ['Velmora.convert_number']],
  ['string', ['String', 'str']],
  ['boolean', ['Boolean', 'bool']],
]);

const calculate = reporter('calculate', input('input', 0));
const comparison = word_for('OP', { EQ: '==', NEQ: '!=', LT: '<', LTE: '<=', GT: '>', GTE: '>=' });

export const operator_converters: ConverterTable = {
  convert_type(read) {
    const [js_name, py_name = js_name] = CONVERSIONS.get(read.field('type')) ?? [];
    const conversion = read.pick(js_name, py_name);
    return read.call(conversion ? `${conversion}(${read.input('original_value')})` : '');
  },
  calculate: {
    js(read) {
      const formula = read.input('input', 0).replaceAll("'", '');
      // Other signs mean something else in JavaScript, or nothing.
      return /^[\d\s.()*/+-]+$/.test(formula) ? read.atom(`(${formula})`) : calculate(read);
    },
    py: calculate,
  },
  divisible_by(read) {
    const order = read.pick(js.ORDER_MODULUS, py.ORDER_MEMBER);
    const dividend = read.input('NUMBER_TO_CHECK', read.pick(0, 9), order);
    return [`${dividend} % ${read.input('DIVISOR', read.pick(0, 3), order)} == 0`, read.orders.ORDER_EQUALITY];
  },
  random(read) {
    if (read.generator instanceof PythonGenerator) read.generator.set_definition('import random');
    const [a, b] = ['a', 'b'].map((name) => read.input(name, 0, read.pick(js.ORDER_MULTIPLICATIVE, py.ORDER_MEMBER)));
    const count = a === '1' ? b : Number(b) - Number(a) + 1 || `(${b} - ${a} + 1)`;
    return read.call(read.pick(`Math.floor(Math.random()*${count} + ${a})`, `random.randint(${a}, ${b})`));
  },
  text_select_changeable(read) {
    const text = read.input('STRING', read.pick(EMPTY_TEXT, 'abc'), read.orders.ORDER_MEMBER);
    const order = read.pick(js.ORDER_ADDITION, py.ORDER_MEMBER);
    const from = read.input('NUM0', 1, order);
    const to = read.input('NUM1', from, order);
    return read.call(`${text}${read.pick(`.slice(${from} - 1, ${to})`, `[${from} - 1:${to}]`)}`);
  },
  text_length: {
    js: (read) => [`${read.input('VALUE', EMPTY_TEXT)}.length`, js.ORDER_MEMBER],
    py: (read) => [`len(${read.input('VALUE', 'abc', py.ORDER_NONE)})`, py.ORDER_NONE],
  },

  // Python only
  text_contain: {
    py: (read) => [
      `${read.input('TEXT2', 'abc', py.ORDER_RELATIONAL)} in ${read.input('TEXT1', 'abc', py.ORDER_RELATIONAL)}`,
      py.ORDER_RELATIONAL,
    ],
  },
  text_split: {
    py(read) {
      const [text, separator] = [read.input('TEXT_TO_SPLIT'), read.input('SPLIT_TEXT', '', py.ORDER_MEMBER)];
      return read.call(separator === EMPTY_TEXT ? `list(${text})` : `${text}.split(${separator})`);
    },
  },
  math_number_property: {
    py(read) {
      const number = read.input('NUMBER_TO_CHECK', 0, py.ORDER_MULTIPLICATIVE);
      return [statement_call('check_property', [number, quote_plain(read.field('PROPERTY'))]), py.ORDER_RELATIONAL];
    },
  },
  logic_operation: {
    py(read) {
      const [word, order] = read.field('OP') === 'AND' ? ['and', py.ORDER_LOGICAL_AND] : ['or', py.ORDER_LOGICAL_OR];
      return [`${read.input('A', 'False', order)} ${word} ${read.input('B', 'False', order)}`, order];
    },
  },
  math_modulo: {
    py(read) {
      const order = py.ORDER_MULTIPLICATIVE;
      return [`${read.input('DIVIDEND', 0, order)} % ${read.input('DIVISOR', 0, order)}`, order];
    },
  },
  logic_compare: {
    py(read) {
      const order = py.ORDER_RELATIONAL;
      return [`${read.input('A', 0, order)} ${comparison(read)} ${read.input('B', 0, order)}`, order];
    },
  },
  logic_negate: { py: (read) => read.atom(`not ${read.input('BOOL', 'False', py.ORDER_ATOMIC)}`) },
  text_join: {
    py(read) {
      const items = read.numbered('ADD').map((name) => `str(${read.input(name, EMPTY_TEXT, py.ORDER_NONE)})`);
      return read.call(items.join(' + ') || "'ab' + 'cd'");
    },
  },
  text: { py: (read) => read.atom(read.generator.quote(read.field('TEXT'))) },
};
