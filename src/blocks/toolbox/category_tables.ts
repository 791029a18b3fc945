import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { Plyk } from '#plyk';
import { categories, list_categories } from './categories.ts';
import type { Category } from './category.ts';

/** Stands for a gap in lists of blocks. */
export const SEPARATOR = '-----';

/** A category as the toolbox and the panels show it, in the language of the moment. */
export type ToolboxCategory = {
  /** Its key. */
  id: string;
  category_name: string;
  color: string;
  icon: string;
  /** The kind of its flyout. */
  custom?: string;
  category?: 'HARDWARE';
  /** Block types and separators from top to bottom. */
  blocks: string[];
};

/** Categories by key, from top to bottom. */
type CategoryTable = Record<string, ToolboxCategory>;

/** Block types with a gap between groups. Without the maker's services what needs them is left out. */
export function list_blocks(
  { blocks, online_blocks = [] }: Category,
  with_online = !is_desktop_offline_mode(),
): string[] {
  const shown = blocks
    .map((types) => types.filter((type) => with_online || !online_blocks.includes(type)))
    .filter((types) => types.length > 0);
  return shown.flatMap((types, index) => (index > 0 ? [SEPARATOR, ...types] : types));
}

const make_table = (blocks_of: (category: Category) => string[][]): CategoryTable =>
  Object.fromEntries(
    list_categories().map(([id, category]) => [
      id,
      {
        id,
        category_name: Plyk.Msg[category.message] ?? '',
        color: Plyk.Msg[category.colour] ?? '',
        icon: category.icon,
        ...(category.flyout && { custom: category.flyout }),
        ...(category.is_board && { category: 'HARDWARE' }),
        blocks: list_blocks({ ...category, blocks: blocks_of(category) }),
      },
    ]),
  );

/** A new table of what the scripts of actors can do. */
export const get_sprite_toolbox_categories = () => make_table(({ blocks }) => blocks);

/** A new table of what the scripts of scenes can do. */
export const get_scene_toolbox_categories = () =>
  make_table(({ blocks, scene_blocks, not_in_scenes }) => (not_in_scenes ? [] : (scene_blocks ?? blocks)));

/** The name of each category in reports. The search stands in no table: it is added when it opens. */
export const toolbox_category_info = (key: string) => (key === 'search' ? '搜索' : categories.entries.get(key)?.report);

/** Names of the categories that a project can do without, as the toolbox shows them. */
export const get_extension_category_names = () =>
  list_categories().flatMap(([, { shown_by, message }]) => (shown_by ? [Plyk.Msg[message] ?? ''] : []));
