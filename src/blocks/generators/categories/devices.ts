import {
  type ConverterTable,
  definition,
  field,
  hat,
  input,
  quoted_field,
  reporter,
  statement,
  with_callback,
} from '../converter_table.ts';
import { py } from '../python_generator.ts';

export const device_sensor_converters: ConverterTable = {
  on_shake: hat('when_shake'),
  on_swipe: { js: with_callback('when_slide', field('type')), py: definition('when_slide_{type}') },
  on_tilt: { py: definition('when_tilt_{type}') },
  get_orientation: reporter('value_of_phone_axis', quoted_field('axis', 'X')),
  shock_for_n_times: statement('shock_for_n_times', input('times', 1)),
  shock_duration: statement('shock_duration', input('duration', 1)),
};

export const controller_shadow_converters: ConverterTable = {
  controller_shadow: {
    js: (read) => read.atom(read.field('NUM')),
    py(read) {
      const number = read.field('NUM', '0');
      if (number === 'Infinity') return read.call('float("inf")');
      if (number === '-Infinity') return ['-float("inf")', py.ORDER_UNARY_SIGN];
      return Number.parseFloat(number) < 0 ? [number, py.ORDER_UNARY_SIGN] : read.atom(number);
    },
  },
};
