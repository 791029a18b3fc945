import { clamp } from '#app/utils/numbers.ts';
import { is_digit_code, parse_numeric_text, read_typed, to_usual_width } from '#app/utils/texts.ts';

/** Editing the items of a list. Nothing here changes a list in place. */
const MAX_ITEMS = 1000;

export type EditedList = {
  items: unknown[];
  /** The chosen row. */
  selected?: number;
  /** Rows pasted last, the end not included. */
  pasted?: [start: number, end: number];
};

/** Line ends and tabs as items hold them. */
const tidy = (text: string) => text.replaceAll('\t', '  ').replace(/\r\n?/g, '\n');

/** A typed count, as far as the list can have it. One that was pasted longer is not cut by a slip of the keyboard. */
export function read_count(typed: string, present: number): number | undefined {
  const count = Number.parseInt(to_usual_width(typed), 10);
  return Number.isNaN(count) ? undefined : clamp(count, 0, Math.max(MAX_ITEMS, present));
}

/** Cuts the list at its end, or adds empty items there. */
export const set_count = (items: unknown[], count: number) =>
  count < items.length ? items.slice(0, count) : [...items, ...Array(count - items.length).fill('')];

/** An empty item after the chosen one, or at the end. It is chosen then. */
export function add_item({ items, selected = items.length - 1 }: EditedList): EditedList | undefined {
  if (items.length >= MAX_ITEMS) return undefined;
  return { items: items.toSpliced(selected + 1, 0, ''), selected: selected + 1 };
}

export const change_item = (list: EditedList, index: number, typed: string): EditedList => ({
  ...list,
  items: list.items.with(index, tidy(typed)),
});

/** The choice stays on its item; when that one goes, on the place where it was. */
export function remove_item({ items, selected }: EditedList, index: number): EditedList {
  const rest = items.toSpliced(index, 1);
  if (selected === undefined || !rest.length) return { items: rest };
  return { items: rest, selected: Math.min(selected > index ? selected - 1 : selected, rest.length - 1) };
}

/** Lines in place of one item; into an empty list as all of it. Nothing for a single line, which is typed text. */
export function paste_lines({ items }: EditedList, text: string, index?: number): EditedList | undefined {
  // Tables and text files end their last line, too.
  const lines = tidy(text).replace(/\n$/, '').split('\n');
  if (index === undefined) return { items: lines };
  if (lines.length === 1) return undefined;
  return { items: items.toSpliced(index, 1, ...lines), pasted: [index, index + lines.length] };
}

const read_item = (typed: string) => (is_digit_code(typed) ? typed : parse_numeric_text(typed));

/** The items to save: what was typed is a number where it looks like one. A text that was there, such as "12", stays. */
export function read_items(items: unknown[], before: unknown[]) {
  const old = new Set(before);
  return items.map((item) => (typeof item === 'string' && !old.has(item) ? read_typed(item, read_item) : item));
}
