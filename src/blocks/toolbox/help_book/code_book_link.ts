import { categories } from '../categories.ts';
import { lab_hardware_items } from '../lab_cards.ts';

/** The page of a toolbox category in the help book. A device widget is its own category. */
export const code_book_link = (category: string) =>
  categories.entries.get(category)?.help_page ?? lab_hardware_items.entries.get(category)?.help_url ?? '';
