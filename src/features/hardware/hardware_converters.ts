/** In the code view a board's block is a call named after its type, with its fields and inputs in their order. */
import type { TableBlock } from '#blocks/definitions/building/block_table.ts';
import {
  type BlockReader,
  type ConverterTable,
  calls,
  field,
  input,
  quoted_field,
} from '#blocks/generators/converter_table.ts';
import { join_args } from '#blocks/generators/text_builders.ts';
import { arduino_blocks } from './arduino/arduino_blocks.ts';
import { hardware_blocks } from './hardware_blocks.ts';

/** What an empty input stands for, where that is not 50 (Arduino) or 0. */
const EMPTY_INPUTS: Record<string, string | number> = {
  servo_motor_angle: 90,
  weeemake_motor_turn_speed: 50,
  microbit_display_text: 'Hello',
  microbit_set_light_intensity: 255,
};

/**
 * `pick` takes its first value for the plain code and its second for the code with the "Velmora."
 * prefix.
 */
const call = (name: string, args: string[], read: BlockReader) =>
  `${read.pick('', 'Velmora.')}${name}(${join_args(args)})`;
const statement = calls((name, args, read) => `${call(name, args, read)}${read.pick(';', '')}\n`);
const reporter = calls((name, args, read) => read.call(call(name, args, read)));

function converter_of(type: string, { args0 = [], output }: TableBlock) {
  const args = args0.flatMap(({ type: kind, name }) => {
    // An argument without a name holds no value to print, and a statement input is not an argument
    // of the call, so both are dropped.
    if (!name || kind === 'input_statement') return [];
    // An entry in the table applies to each value input of its block. "weeemake_motor_turn_speed"
    // needs one for 50, because outside the Arduino blocks the default is 0.
    if (kind === 'input_value') return input(name, EMPTY_INPUTS[type] ?? (type in arduino_blocks ? 50 : 0));
    // Reporters quote their fields, as in microbit_is_pin_level('0', 'false'). Statements leave
    // them bare except for colours, so `rgb_light_color` prints none but '#ff0000' in quotes.
    return output || kind === 'field_colour' ? quoted_field(name) : field(name);
  });
  return (output ? reporter : statement)(type, ...args);
}

/**
 * One field holds both pins: "3&5" gives "3" for index 0 and "5" for index 1. The value "none" has
 * no second part, so the fallback makes both pins "none".
 */
const pin_of_pair = (index: number) => (read: BlockReader) => read.field('pin_pairs').split('&')[index] ?? 'none';

/**
 * The entry for `pwm_double_motor` must follow the spread to replace the general converter, which
 * would print the pair as a single argument.
 */
export const hardware_converters: ConverterTable = {
  ...Object.fromEntries(Object.entries(hardware_blocks).map(([type, block]) => [type, converter_of(type, block)])),
  pwm_double_motor: statement(
    'pwm_double_motor',
    pin_of_pair(0),
    input('intensity', 50),
    pin_of_pair(1),
    field('direction'),
  ),
};
