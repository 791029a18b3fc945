const ELLIPSIS = '...';
/** No line of the stage holds more. */
const MAX_LENGTH = 400;

/** As much of a text as can be seen in one line, cut without a mark: a name may have a million letters. */
export const seen_part = (text: string) => text.slice(0, MAX_LENGTH);

/** Line breaks and wide spaces become plain ones. */
export const in_one_line = (text: string) => text.replaceAll(/\s/g, ' ');

/** The text in one line, or as much of its beginning as fits together with "...". */
export function fit_text(text: string, max_width: number, width_of: (text: string) => number): string {
  const line = in_one_line(text.slice(0, MAX_LENGTH));
  if (text.length <= MAX_LENGTH && width_of(line) <= max_width) return line;
  const characters = [...line];
  let fitting = 0;
  let too_many = characters.length + 1;
  while (too_many - fitting > 1) {
    const middle = (fitting + too_many) >> 1;
    if (width_of(characters.slice(0, middle).join('') + ELLIPSIS) <= max_width) fitting = middle;
    else too_many = middle;
  }
  return characters.slice(0, fitting).join('') + ELLIPSIS;
}
