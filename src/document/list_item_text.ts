import { get_intl } from '#app/i18n/intl.ts';
import { list_to_texts } from '#app/utils/texts.ts';

/** An item of a list as it is shown and exported. A list among them has brackets; an empty cell of a table is empty. */
export function list_item_text(item: unknown): string {
  if (!Array.isArray(item)) return String(item ?? '');
  return String(list_to_texts([item], get_intl().formatMessage({ id: 'circular_list' }))[0]);
}
