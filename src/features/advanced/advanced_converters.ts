import {
  type ConverterTable,
  definition,
  hat,
  prefixed_value,
  quoted_field,
} from '#blocks/generators/converter_table.ts';

export const advanced_converters: ConverterTable = {
  get_running_device: prefixed_value('get_running_device'),
  check_running_device: prefixed_value('check_running_device', quoted_field('device')),
  warp: { ...hat('warp'), py: (read) => `${definition('warp')(read)}warp()\n` },
};
