import { type ConverterTable, input, quoted_field, reporter, statement } from '#blocks/generators/converter_table.ts';
import { type WidgetInfo, widget_block_type } from './widget_info.ts';

/** In the code panel each block is a call named by its key. */
export const widget_converters = ({ type, groups }: WidgetInfo): ConverterTable =>
  Object.fromEntries(
    groups.flat().map(({ key, valueType, params }) => {
      const args = params.map((param) => (param.fieldType ? quoted_field(param.key) : input(param.key, 0)));
      return [widget_block_type(type, key), (valueType ? reporter : statement)(key, ...args)];
    }),
  );
