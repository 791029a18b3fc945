/** Texts to elements and back, with the page's own parser. */

/** Parses XML and gives its root element; malformed text is an error. */
export function text_to_dom(text: string): Element {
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

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', "'": '&apos;', '"': '&quot;' };

/** A text safe to stand in an attribute or between tags. Line breaks are kept in attributes too. */
export function escape_text(text: string): string {
  return /[&<>'"\n\r\t]/.test(text)
    ? text
        .replace(/[&<>'"]/g, (letter) => ESCAPES[letter] ?? letter)
        .replace(/[\n\r\t]/g, (c) => `&#${c.charCodeAt(0)};`)
    : text;
}
