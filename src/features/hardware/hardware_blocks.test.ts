// @vitest-environment page
import { beforeAll, expect, test } from 'vitest';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { LatticeField } from '#blocks/engine/fields/lattice/lattice_field.ts';
import { register_converters } from '#blocks/generators/converter_table.ts';
import { create_generator_pair } from '#blocks/generators/generator_pair.ts';
import { en_US } from '#locales/en_US.ts';
import { Plyk, Workspace } from '#plyk';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { arduino_functions } from './arduino/arduino_functions.ts';
import { install_board_icons } from './block_icons.ts';
import { hardware_blocks } from './hardware_blocks.ts';
import { hardware_categories } from './hardware_categories.ts';
import { hardware_converters } from './hardware_converters.ts';
import { register_microbit_actions } from './microbit/microbit_actions.ts';
import { microbit_functions } from './microbit/microbit_functions.ts';
import { create_note_field } from './weeemake/note_keyboard.tsx';
import { weeemake_functions } from './weeemake/weeemake_functions.ts';

/**
 * The order counts: the first generator writes plain calls and the second puts "Velmora." before
 * them, as the last test expects.
 */
const generators = Object.values(create_generator_pair());

// Words, fields, icons, definitions and converters are all shared tables, so they are filled once,
// before a test creates its first block.
beforeAll(() => {
  set_up_blocks();
  speak(en_US, 'en');
  Object.assign(Plyk.Msg, en_US.hardware);
  Plyk.registry.register('field_lattice', LatticeField);
  Plyk.registry.register_maker('field_hardware_note', create_note_field);
  install_board_icons();
  block_definitions.add(hardware_blocks);
  for (const generator of generators) register_converters(generator, hardware_converters);
});

// The keys are taken from the definitions as JSON text, so images nested at any depth are found.
// The check for one known key keeps the test from passing with an empty list if the pattern stops
// matching.
test('every image that a block of the boards names is there', () => {
  const keys = [...JSON.stringify(hardware_blocks).matchAll(/"src":"%{BKY_(\w+)}"/g)].map(([, key = '']) => key);
  expect(keys).toContain('BLOCK_ARDUINO_LED_ICON');
  for (const key of keys) expect(Plyk.Msg[key], key).toMatch(/^data:image/);
});

/**
 * Each block gets a workspace of its own, so no block can affect another.
 */
const create = (xml: string) => Plyk.xml.dom_to_block(Plyk.xml.text_to_dom(xml), new Workspace());

test('every block of the boards’ categories has its words, and a function unless it is a hat', () => {
  const types = Object.values(hardware_categories).flatMap(({ blocks }) => blocks.flat());
  // The tables are made with a function that does nothing, since only their keys are compared and
  // no command is sent.
  const tables = [arduino_functions, weeemake_functions, microbit_functions].map((make) => make(() => undefined));
  const functions = [...tables, register_microbit_actions(get_vorn())].flatMap(Object.keys);
  // Comparing sorted lists works both ways: a block without a function fails, and so does a
  // function without a block in a category, or a type listed twice. Hats are left out because they
  // start scripts and have nothing to run.
  expect(functions.sort()).toEqual(types.filter((type) => !type.startsWith('microbit_when')).sort());
  // An underscore or a percent sign in the text points to a message key or a placeholder that was
  // not replaced, and an empty text to missing words.
  for (const type of types) expect(create(`<block type="${type}"/>`).to_string(), type).not.toMatch(/^$|_|%/);
});

test.each([
  ['set_pwm_port_value', 'set_pwm_port_value(none, 50);\n'],
  ['pwm_double_motor', 'pwm_double_motor(none, 50, none, forward);\n'],
  ['hcsr04_get_distance', "hcsr04_get_distance('none', 'none')"],
  ['buzzer_play_midi', 'buzzer_play_midi(262, 500);\n'],
  ['rgb_light_color', "rgb_light_color(none, 3, '#ff0000');\n"],
  ['microbit_when_press_key', 'microbit_when_press_key(down, A);\n'],
  ['microbit_is_pin_level', "microbit_is_pin_level('0', 'false')"],
])('the code view shows a new %s with empty inputs as %j', (type, expected) => {
  // Cutting from the first "<value" to the last "</value>" removes all the default inputs at once,
  // so the converters have to fall back on their own values. An unknown type gives an empty text
  // and no block.
  const block = create(
    get_block_xml_map()
      .get(type)
      ?.replace(/<value.*<\/value>/, '') ?? '',
  );
  // A generator may give a plain text or an array that starts with the text, and flattening takes
  // the text from both.
  const texts = generators.map((generator) => [generator.block_to_code(block)].flat()[0]);
  // The second form has the prefix and no semicolon: "buzzer_play_midi(262, 500);" becomes
  // "Velmora.buzzer_play_midi(262, 500)", with the line break kept.
  expect(texts).toEqual([expected, `Velmora.${expected.replace(';', '')}`]);
});
