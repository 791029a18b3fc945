import { control_converters } from './categories/control.ts';
import { controller_shadow_converters, device_sensor_converters } from './categories/devices.ts';
import { event_converters } from './categories/events.ts';
import { looks_converters } from './categories/looks.ts';
import { motion_converters } from './categories/motion.ts';
import { operator_converters } from './categories/operators.ts';
import { pen_converters } from './categories/pen.ts';
import { clone_converters, sensing_converters } from './categories/sensing.ts';
import { sound_converters } from './categories/sound.ts';
import { list_converters, variable_converters } from './categories/variables.ts';
import { register_converters } from './converter_table.ts';
import { JavaScriptGenerator } from './javascript_generator.ts';
import { PythonGenerator } from './python_generator.ts';

const categories = [
  event_converters,
  clone_converters,
  control_converters,
  motion_converters,
  looks_converters,
  sound_converters,
  pen_converters,
  sensing_converters,
  operator_converters,
  variable_converters,
  list_converters,
  device_sensor_converters,
  controller_shadow_converters,
];

/** A generator for each language, with the converters of the toolbox's categories. */
export function create_generator_pair() {
  const pair = { js_generator: new JavaScriptGenerator(), py_generator: new PythonGenerator() };
  for (const generator of Object.values(pair)) {
    for (const table of categories) register_converters(generator, table);
  }
  return pair;
}
