import { type ConverterTable, register_converters } from '#blocks/generators/converter_table.ts';
import type { Converter, Generator } from '#blocks/generators/generator.ts';
import { create_generator_pair } from '#blocks/generators/generator_pair.ts';
import { plain_converters } from '#blocks/generators/plain_set.ts';
import { type Block, I, type Workspace } from '#plyk';
import { extra_converters } from './extra_converters.ts';

export type CodeLanguage = 'python' | 'javascript';
export type CodeWriter = (workspace: Workspace, language: CodeLanguage) => string;

/** What the block says, without the blocks in its mouths. */
const label_of = (block: Block) =>
  block.inputList
    .flatMap(({ fieldRow, type, connection }) => [
      ...fieldRow.filter(({ is_image }) => !is_image).map((field) => field.get_text().trim()),
      type === I.InputType.VALUE ? (connection?.targetBlock()?.to_string() ?? '') : '',
    ])
    .filter(Boolean)
    .join(' ') || block.type;

/** A block that no converter knows stands there in its own words: a statement as a comment, a value as a text. */
const in_own_words =
  (generator: Generator): Converter =>
  (block) => {
    const label = label_of(block);
    if (block.output_connection) return [generator.quote(label), generator.orders.ORDER_ATOMIC];
    const mouths = block.inputList.filter(({ type }) => type === I.InputType.STATEMENT);
    const inside = mouths.map(({ connection }) => generator.block_to_code(connection?.targetBlock() ?? null));
    return generator.add_comment_prefix(`${label}\n`) + inside.join('');
  };

/** `added`: the converters of features. */
export function create_generators(added: ConverterTable[]) {
  const { js_generator, py_generator } = create_generator_pair();
  register_converters(js_generator, plain_converters, false);
  for (const generator of [js_generator, py_generator]) {
    register_converters(generator, extra_converters, false);
    for (const table of added) register_converters(generator, table);
  }
  return { js_generator, py_generator };
}

/** Makes the function that writes a workspace as text, whatever blocks it holds. */
export function create_code_writer(added: ConverterTable[] = []): CodeWriter {
  const { js_generator, py_generator } = create_generators(added);
  return (workspace, language) => {
    const generator = language === 'python' ? py_generator : js_generator;
    for (const { type } of workspace.get_all_blocks()) {
      if (!generator.has_converter(type)) generator.register(type, in_own_words(generator));
    }
    // What a teacher hides from the class is hidden here too.
    const is_shown = (block: Block) => block.get_visibility() !== I.BlockVisibility.HIDDEN;
    return generator.workspace_to_code({ get_top_blocks: () => workspace.get_top_blocks(true).filter(is_shown) });
  };
}
