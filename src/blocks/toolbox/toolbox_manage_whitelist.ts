/** What the dialog offers in which a teacher chooses the blocks of the class. */
import { get_intl } from '#app/i18n/intl.ts';
import { escape_xml } from '#app/utils/texts.ts';
import { category_entries, type ToolboxCategoryKey } from './categories.ts';
import type { Category } from './category.ts';
import { list_blocks, SEPARATOR } from './category_tables.ts';

/** Blocks whose categories are filled from the project: their examples, and the categories. */
const built_blocks: Record<string, { category: ToolboxCategoryKey; mutation?: () => Record<string, string> }> = {
  procedures_2_defnoreturn: { category: 'procedure' },
  procedures_2_return_value: { category: 'procedure' },
  ai_lab_predict_classification: { category: 'ai_lab', mutation: () => model('feature_name') },
  ai_lab_predict_confidence: { category: 'ai_lab', mutation: () => model('feature_name') },
  ai_lab_classify: { category: 'ai_lab', mutation: () => model('class_name') },
  ai_lab_add_data: { category: 'ai_lab', mutation: () => model('class_name', 'feature_name') },
};

function model(...names: string[]) {
  const parts = [...names, 'model_name'].map((name) => [
    name,
    get_intl().formatMessage({ id: `ai_lab/default_${name}` }),
  ]);
  return { id: '1', ...Object.fromEntries(parts) };
}

/** They are switched on and off with their category only. */
export const types_with_built_xml = () => Object.keys(built_blocks);

/** An example of such a block; empty for every other type. */
export function built_block_xml(type: string): string {
  const block = built_blocks[type];
  if (!block) return '';
  const attributes = Object.entries(block.mutation?.() ?? {}).map(([name, text]) => ` ${name}="${escape_xml(text)}"`);
  return attributes.length > 0
    ? `<block type="${type}"><mutation${attributes.join('')}/></block>`
    : `<block type="${type}"/>`;
}

// Boards come with their device.
const is_manageable = ([, { is_retired, is_board }]: [string, Category]) => !is_retired && !is_board;

/** The blocks that can be hidden, those included that need the maker's services. */
export const get_category_block_whitelist = (): Record<string, string[]> =>
  Object.fromEntries(
    category_entries.filter(is_manageable).map(([key, { blocks }]) => {
      const built = types_with_built_xml().filter((type) => built_blocks[type]?.category === key);
      return [key, [...list_blocks(blocks, true).filter((type) => type !== SEPARATOR), ...built]];
    }),
  );
