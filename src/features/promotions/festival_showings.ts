/** The festival's image is shown twice at most, and never after its end. */
import { page_storage } from '#app/utils/page_storage.ts';

const KEY = 'festival';
const FESTIVAL_END_DATE = '2021-1-1';
/** Local midnight. */
const END = new Date(2021, 0, 1).getTime();

export function should_show_festival() {
  if (Date.now() <= END) return page_storage.get(KEY) !== `${FESTIVAL_END_DATE}-twice`;
  page_storage.remove(KEY);
  return false;
}

export function count_festival_shown() {
  const was_shown = page_storage.get(KEY)?.includes(FESTIVAL_END_DATE);
  page_storage.set(KEY, `${FESTIVAL_END_DATE}-${was_shown ? 'twice' : 'once'}`);
}
