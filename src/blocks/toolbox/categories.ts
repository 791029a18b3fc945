import { create_registry } from '#app/registry.ts';
import { toolbox_record } from '#document/templates/toolbox_defaults.ts';
import { basic_categories } from './basic_categories.ts';
import type { Category } from './category.ts';

/** Every category by its key. Extensions add theirs. */
export const categories = create_registry<Category>('category');

categories.add(basic_categories);
categories.each((key, { shown_by, place, place_in_files = place }) => {
  if (shown_by) toolbox_record.add({ [key]: { shown_by, place: place_in_files } });
});

const place_of = ({ shown_by, place = Number.MAX_VALUE }: Category) => (shown_by ? place : 0);

/** A category's key. */
export type ToolboxCategoryKey = string;

/** As they stand in the toolbox from top to bottom. */
export const list_categories = () => [...categories.entries].sort(([, a], [, b]) => place_of(a) - place_of(b));
