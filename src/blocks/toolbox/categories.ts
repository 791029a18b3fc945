import { basic_categories } from './basic_categories.ts';
import type { Category } from './category.ts';
import { extension_categories } from './extension_categories.ts';

/** Every category by its key, as they stand in the toolbox from top to bottom. */
export const categories = { ...basic_categories, ...extension_categories };

export type ToolboxCategoryKey = keyof typeof categories;

export const category_entries = Object.entries(categories) as [ToolboxCategoryKey, Category][];
