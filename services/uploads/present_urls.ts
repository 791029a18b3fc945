/** In the URL of a file that was uploaded here or to another computer. Its random name exists only once. */
const ANY_STORE = /http:\/\/[\d.]+:\d+(?=\/files\/[\da-f]{36})/g;
/** More than such a URL takes, in characters. */
const MAX_URL_LENGTH = 100;

/**
 * Documents name images and sounds by whole URLs, which lead to where the services were when they were saved. After a year
 * there are too many to write them anew whenever the port or the address changes: they get today's URLs as they are read.
 */
export const with_present_urls = (document: string, url: string) => document.replace(ANY_STORE, url);

/** The same for a file on its way: a whole class may ask for a large one. In Latin-1 all other bytes stay as they are. */
export function present_urls(url: string) {
  let rest = '';
  return new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(piece, out) {
      const text = with_present_urls(rest + Buffer.from(piece).toString('latin1'), url);
      rest = text.slice(-MAX_URL_LENGTH);
      out.enqueue(Buffer.from(text.slice(0, -MAX_URL_LENGTH), 'latin1'));
    },
    flush: (out) => out.enqueue(Buffer.from(rest, 'latin1')),
  });
}
