import { plain_letters } from '../plain_letters.ts';

/** A block's text as a result row shows it. Brackets and dots are markers in it, so that no keyword matches them. */

const FLAG = '\uE000';

export const markers = { LeftBracket: `${FLAG}\uE001`, RightBracket: `${FLAG}\uE002`, Dot: `${FLAG}\uE003` };

const MARKER = `${FLAG}[\uE001-\uE003]`;
const SHOWN = { [markers.LeftBracket]: ' [', [markers.RightBracket]: '] ', [markers.Dot]: '.' };

export const to_display_text = (text: string) => text.replace(new RegExp(MARKER, 'g'), (marker) => SHOWN[marker] ?? '');

/** Keyboards have no signs for these. */
const SIGNS: Record<string, string> = { '*': '×', '/': '÷' };

/** How block texts and keywords are compared: without markers, white space, accents and case. */
export const to_match_text = (text: string) =>
  plain_letters(text)
    .replace(new RegExp(`${MARKER}|\\s`, 'g'), '')
    .replace(/[*/]/g, (sign) => SIGNS[sign] ?? sign)
    .toLowerCase();

type DisplayTextSegment = { value: string; highlight: boolean };

/** Cuts a row's text where the keyword matches. Markers and spaces inside a match are passed over, as by the search. */
export function keyword_segments(text: string, keyword: string): DisplayTextSegment[] {
  const letters = [...plain_letters(keyword).replace(/\s/g, '')].map((letter) => {
    const escaped = letter.replace(/[\\^$.*+?()[\]{}|/]/, '\\$&');
    return SIGNS[letter] ? `[${escaped}${SIGNS[letter]}]` : escaped;
  });
  // With a group in the pattern, the odd pieces of a split are what matched.
  const matched = new RegExp(`(${letters.join(`(?:${MARKER}|\\s)*`)})`, 'iu');
  const plain_pieces = letters.length > 0 ? plain_letters(text).split(matched) : [text];
  const pieces: string[] = [];
  let end = 0;
  for (const { length } of plain_pieces) {
    pieces.push(text.slice(end, end + length));
    end += length;
  }
  return pieces
    .flatMap((piece, index) =>
      index % 2 === 0
        ? { value: piece, highlight: false }
        : piece.split(new RegExp(`(${MARKER})`)).map((value, at) => ({ value, highlight: at % 2 === 0 })),
    )
    .filter(({ value }) => value !== '')
    .map(({ value, highlight }) => ({ value: to_display_text(value), highlight }));
}
