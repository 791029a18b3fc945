type Measure = (text: string) => number;

/** Left free at the end of a page for the ellipsis, which says that the text goes on. */
const PAGE_END = 28;

/** Words with their punctuation stay whole; Chinese characters stand for themselves. */
const WORD_END = /[!-~\p{Script=Latin}]*$/u;
const is_latin_letter = (character = '') => /\p{Script=Latin}/u.test(character);

/** As much of the text as fits, and the rest. Only a word that is longer than all of it is cut in two. */
function cut_at_width(text: string, max_width: number, measure: Measure): [string, string] {
  let fitting = '';
  for (const character of text) {
    if (!fitting || measure(fitting + character) <= max_width) {
      fitting += character;
      continue;
    }
    const is_in_word = WORD_END.exec(character)?.index === 0;
    const end = (is_in_word && WORD_END.exec(fitting)?.index) || fitting.length;
    const hyphen = end === fitting.length && is_latin_letter(fitting.at(-1)) && is_latin_letter(character) ? '-' : '';
    return [fitting.slice(0, end).trimEnd() + hyphen, text.slice(end).trimStart()];
  }
  return [text, ''];
}

/** A text as pages of up to two lines. */
export function dialog_pages(text: string, line_width: number, measure: Measure): string[] {
  const pages: string[] = [];
  let rest = text || ' ';
  while (rest) {
    const [first, below] = cut_at_width(rest, line_width, measure);
    let [second, next_pages] = cut_at_width(below, line_width, measure);
    if (next_pages) {
      [second, next_pages] = cut_at_width(below, line_width - PAGE_END, measure);
      second += '…';
    }
    pages.push(second ? `${first}\n${second}` : first);
    rest = next_pages;
  }
  return pages;
}
