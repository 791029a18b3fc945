/** Texts to elements and back, with the page's own parser. */

/** Thousands of blocks have the same few mutations and shadows, and a parser takes longer to start than to read them. */
const known = new Map<string, Element>();
const MOST_KNOWN = 500;
const LONGEST_KNOWN = 1000;

/** Parses XML and gives its root element; malformed text is an error. */
export function text_to_dom(text: string): Element {
  if (text.length > LONGEST_KNOWN) return parse(text);
  const element = known.get(text) ?? parse(text);
  if (known.size >= MOST_KNOWN) known.clear();
  known.set(text, element);
  return element.cloneNode(true) as Element;
}

function parse(text: string): Element {
  const parsed = new DOMParser().parseFromString(text, 'text/xml');
  const root = parsed.documentElement;
  if (!root || parsed.getElementsByTagName('parsererror').length > 0) {
    throw new Error(`Malformed XML: ${text.slice(0, 200)}`);
  }
  return root;
}

export function dom_to_text(element: Element): string {
  return new XMLSerializer().serializeToString(element).replace(/ xmlns="(http:\/\/www\.w3\.org\/1999\/xhtml)?"/g, '');
}

const ESCAPES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  "'": '&apos;',
  '"': '&quot;',
  // In attributes they would become blanks.
  '\n': '&#10;',
  '\r': '&#13;',
  '\t': '&#9;',
};

/** What XML writes otherwise, and control characters and halves of letters, which it can't write at all. */
const SPECIAL = /[&<>'"]|[^\u{20}-\u{D7FF}\u{E000}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu;

/** A text safe to stand in an attribute or between tags. Pasted texts may hold characters that are lost here. */
export const escape_text = (text: string) => text.replace(SPECIAL, (letter) => ESCAPES[letter] ?? '');

const LETTERS = new Map(Object.entries(ESCAPES).map(([letter, written]) => [written, letter]));

/** The text that `escape_text` or a page has written. Pages write line breaks as "&#xA;". */
export const unescape_text = (text: string) =>
  text.replace(/&#?\w+;/g, (written) => {
    const code = Number(`0${written.slice(2, -1)}`);
    return LETTERS.get(Number.isNaN(code) ? written : `&#${code};`) ?? written;
  });
