/** The parameters of the page's URL. Their values are the texts as they stand there, not decoded. */
export type StartupParams = {
  location_work_id: string;
  invite_code?: string;
  publish?: string;
  code?: string;
  pid?: string;
  course_id?: string;
  guide_id?: string;
  tpx_url?: string;
  /** Names the platform of an embedding page. */
  platform?: string;
  [name: string]: string | undefined;
};

let params: StartupParams | undefined;

const read_pairs = (text: string) =>
  text
    .split('&')
    .filter(Boolean)
    .map((pair) => {
      const at = pair.indexOf('=');
      return at < 0 ? [pair, ''] : [pair.slice(0, at), pair.slice(at + 1)];
    });

/** Reads "#work?name=value" and "?name=value"; the query overrides the fragment. */
export function read_url({ hash, search }: { hash: string; search: string }): StartupParams {
  const fragment = hash.replace(/^#/, '');
  const at = fragment.indexOf('?');
  const [work_id, rest] = at < 0 ? [fragment, ''] : [fragment.slice(0, at), fragment.slice(at + 1)];
  return Object.fromEntries([
    ['location_work_id', work_id],
    ...read_pairs(rest),
    ...read_pairs(search.replace(/^\?/, '')),
  ]);
}

/** Reads the URL once: later changes of the URL are the editor's own. */
export function parse_url_params() {
  params ??= read_url(location);
}

export function get_url_params(): StartupParams {
  parse_url_params();
  return params as StartupParams;
}

export const get_iframe_platform = () => get_url_params().platform;

export const is_in_iframe = () => window.parent !== window;

/** The embedding page's origin; empty outside a frame. */
export function get_top_origin() {
  if (!is_in_iframe()) return '';
  try {
    const { protocol, host } = (window.top ?? window).location;
    return `${protocol}//${host}`;
  } catch {
    // A page of another origin does not tell its URL, but it is where this one was opened from.
    return document.referrer && new URL(document.referrer).origin;
  }
}

export function has_course_or_guide() {
  const { course_id, guide_id } = get_url_params();
  return Boolean(course_id || guide_id);
}

export function has_code_and_pid() {
  const { code, pid } = get_url_params();
  return Boolean(code && pid);
}
