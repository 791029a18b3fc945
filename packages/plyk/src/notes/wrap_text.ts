const letters = new Intl.Segmenter();

/** Words, blanks and Chinese characters; punctuation begins no line, and an opening bracket ends none. */
const PIECES = /[\p{Ps}\p{Pi}]*[\u2e80-\uffef][\p{Pe}\p{Pf}\p{Po}]*|\s+|[^\s\u2e80-\uffef]+[\p{Pe}\p{Pf}\p{Po}]*/gu;

/** Breaks a text into lines: between words where there are blanks, anywhere in Chinese and in words that are too long. */
export function wrap_text(text: string, fits: (line: string) => boolean): string[] {
  return text.split('\n').flatMap((paragraph) => {
    const lines: string[] = [];
    let line = '';
    const add = (piece: string) => {
      if (line && !fits(line + piece)) {
        lines.push(line);
        line = piece.trimStart();
      } else {
        line += piece;
      }
    };
    for (const word of paragraph.match(PIECES) ?? []) {
      if (fits(word)) {
        add(word);
        continue;
      }
      if (line) lines.push(line);
      line = '';
      for (const { segment } of letters.segment(word)) add(segment);
    }
    lines.push(line);
    return lines;
  });
}
