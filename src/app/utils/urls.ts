/** Shorter texts are names or URLs that happen to begin like one. */
export const is_data_url = (text: string) => text.length > 100 && text.startsWith('data:');

export const make_data_url = (base64: string, type: string, subtype: string) =>
  `data:${type}/${subtype === 'svg' ? 'svg+xml' : subtype};base64,${base64}`;

export const is_blob_url = (text: string) => text.startsWith('blob');

/** An absolute URL of the web, as opposed to a path, a data URL or any other text. */
export const is_url = (text: string) => /^(https?|ftp):\/\/[^/]/i.test(text) && URL.canParse(text);

/** A URL of this computer's own servers, which nobody else reaches. */
export const is_loopback_url = (url: string) => /^\w+:\/\/(localhost|127\.0\.0\.1|\[::1\])(?=[:/]|$)/.test(url);

/** Escapes what has to be escaped in a URL, and nothing twice. */
export const normalize_uri = (url: string) => encodeURI(decodeURI(url));

export const ensure_url_prefix = (url: string) => (/^(https?:)?\/\/./.test(url) ? url : `//${url}`);
