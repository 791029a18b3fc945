import type { DropdownOption } from '#plyk';
import { menu } from './arguments.ts';
import { get_icon_svg, IconId } from './option_icons.ts';

/** Signs of the operators. */
export const operator_signs = {
  ADD: '+',
  MINUS: '-',
  MULTIPLY: '×',
  DIVIDE: '÷',
  POWER: '^',
  EQ: '=',
  NEQ: '≠',
  LT: '<',
  LTE: '≤',
  GT: '>',
  GTE: '≥',
} as const;
type Operator = keyof typeof operator_signs;

/** The menu shows images, the block the sign. */
export const operators = (...names: Operator[]) =>
  menu(
    'OP',
    names.map((name): DropdownOption => ['', name, get_icon_svg(IconId[name], { size: 20 })]),
  );
