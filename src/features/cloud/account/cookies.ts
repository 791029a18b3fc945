import { current_environment } from './environments.ts';

type Cookie = { name: string; value: string; domain: string; max_age?: number };

/** Where the page may set secure cookies the second write replaces the first. */
export function set_cookie({ name, value, domain, max_age }: Cookie) {
  const text = `${name}=${value}; domain=${domain}; max-age=${max_age}; path=/;`;
  // biome-ignore lint/suspicious/noDocumentCookie: the cookie store API is asynchronous, and absent on insecure pages
  for (const cookie of [text, `${text} samesite=none; secure`]) document.cookie = cookie;
}

export function get_cookie(name: string) {
  const pieces = document.cookie.split(';').map((piece) => piece.split('='));
  return pieces
    .findLast(([key]) => key?.trim() === name)
    ?.slice(1)
    .join('=');
}

export const clear_cookie = (name: string, domain: string) =>
  set_cookie({ name, value: '', domain, max_age: -999_999 });

/** `kind` is "access", "refresh" or "token_type". */
export function get_cookie_name(kind: string) {
  const prefix = current_environment.env === 'prod' ? '' : `${current_environment.env}-`;
  return kind === 'token_type' ? `${prefix}token-type` : `${prefix}${kind}-token`;
}

export const is_cookie_exist = (value?: string) => Boolean(value) && value !== 'undefined';
