/** What the dialog offers in which a teacher chooses the blocks of the class. */
import { escape_xml } from '#app/utils/texts.ts';
import { categories, list_categories } from './categories.ts';
import type { Category } from './category.ts';
import { list_blocks, SEPARATOR } from './category_tables.ts';

const list_made_blocks = () =>
  [...categories.entries.values()].flatMap(({ made_blocks = {} }) => Object.entries(made_blocks));

/** They are switched on and off with their category only. */
export const types_with_built_xml = () => list_made_blocks().map(([type]) => type);

/** An example of such a block; empty for every other type. */
export function built_block_xml(type: string): string {
  const [, get_attributes] = list_made_blocks().find(([made]) => made === type) ?? [];
  if (!get_attributes) return '';
  const attributes = Object.entries(get_attributes()).map(([name, text]) => ` ${name}="${escape_xml(text)}"`);
  return attributes.length > 0
    ? `<block type="${type}"><mutation${attributes.join('')}/></block>`
    : `<block type="${type}"/>`;
}

/** All that count as the category's own, with the gaps. */
export const list_own_blocks = (category: Category) => [
  ...list_blocks(category, true),
  ...Object.keys(category.made_blocks ?? {}),
];

// Boards come with their device.
const is_manageable = ([, { is_retired, is_board }]: [string, Category]) => !is_retired && !is_board;

/** The blocks that can be hidden, those included that need the maker's services. */
export const get_category_block_whitelist = (): Record<string, string[]> =>
  Object.fromEntries(
    list_categories()
      .filter(is_manageable)
      .map(([key, category]) => [key, list_own_blocks(category).filter((type) => type !== SEPARATOR)]),
  );
