type Measure = (text: string) => number;

/** Left free at the end of a page, for what shows that the text goes on. */
const PAGE_END = 28;

const is_latin_letter = (character = '') => /\p{Script=Latin}/u.test(character);

/** As much of the text as fits, and the rest. A word that is cut in two gets a hyphen. */
function cut_at_width(text: string, max_width: number, measure: Measure): [string, string] {
  let fitting = '';
  for (const character of text) {
    if (fitting && measure(fitting + character) > max_width) {
      const hyphen = is_latin_letter(fitting.at(-1)) && is_latin_letter(character) ? '-' : '';
      return [fitting + hyphen, text.slice(fitting.length)];
    }
    fitting += character;
  }
  return [text, ''];
}

/** A text as pages of up to two lines. */
export function dialog_pages(text: string, line_width: number, measure: Measure): string[] {
  const pages: string[] = [];
  let rest = text || ' ';
  while (rest) {
    const [page, next_pages] = cut_at_width(rest, 2 * line_width - PAGE_END, measure);
    const lines = cut_at_width(next_pages ? `${page}…` : page, line_width, measure);
    pages.push(lines.filter(Boolean).join('\n'));
    rest = next_pages;
  }
  return pages;
}
