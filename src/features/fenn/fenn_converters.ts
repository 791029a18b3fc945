import {
  type BlockReader,
  type ConverterTable,
  prefixed_value,
  statement,
} from '#blocks/generators/converter_table.ts';

/** An empty input keeps its place. */
const function_and_arguments = (read: BlockReader) => [
  read.field('NAME'),
  ...read.numbered('VAR').map((name) => read.input(name)),
];

export const fenn_converters: ConverterTable = {
  fenn_block_set: statement('fenn_block_set', function_and_arguments),
  fenn_block_get: prefixed_value('fenn_block_get', function_and_arguments),
};
