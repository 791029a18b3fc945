import { readFile } from 'node:fs/promises';
import { join, normalize } from 'node:path';
import { protocol, session } from 'electron';
import { getMimeType, mimes } from 'hono/utils/mime';
import { local_config, with_local_hosts } from '../services/local_config.ts';
import { file_response } from './file_response.ts';
import { EDITOR, local_copies } from './urls.ts';

export const PAGE_FOLDER = join(import.meta.dirname, '../page');

/** Files that name the maker's servers, for which the local services stand in. */
const rewrites = new Map<string, (text: string, services_url: string) => string>([
  [normalize('/client_config.json'), (text, url) => JSON.stringify(local_config(text, url))],
  [normalize('/offline/tpx4_demo/banners.json'), with_local_hosts],
]);

async function answer({ url, headers }: Request, services_url: string) {
  const path = normalize(decodeURIComponent(new URL(url).pathname).replace(/\/$/, '/index.html'));
  const type = getMimeType(path, { ...mimes, wav: 'audio/wav' }) ?? 'application/octet-stream';
  try {
    const data = await readFile(join(PAGE_FOLDER, path));
    const rewrite = rewrites.get(path);
    const body = rewrite ? Buffer.from(rewrite(data.toString(), services_url)) : data;
    return file_response(body, headers.get('range'), { 'content-type': type, 'access-control-allow-origin': '*' });
  } catch {
    return new Response(null, { status: 404 });
  }
}

/** Before the shell is ready: gives the editor's page an origin of its own, which a page from a file has not. */
export function register_page_scheme() {
  const privileges = { standard: true, secure: true, supportFetchAPI: true, corsEnabled: true, stream: true };
  protocol.registerSchemesAsPrivileged([{ scheme: new URL(EDITOR).protocol.slice(0, -1), privileges }]);
}

export const serve_page = (services_url: string) =>
  protocol.handle(new URL(EDITOR).protocol.slice(0, -1), (request) => answer(request, services_url));

/** Answers requests to the content-delivery store from the files that the program brings along. */
export function proxy_to_local() {
  const urls = local_copies.map(([url]) => `${url}*`);
  session.defaultSession.webRequest.onBeforeRequest({ urls }, ({ url }, reply) => {
    const copy = local_copies.find(([remote]) => url.startsWith(remote));
    reply(copy ? { redirectURL: copy[1] + url.slice(copy[0].length) } : {});
  });
}

/** Chromium writes cookies only every half minute: a sign-in would not outlast a crash or Ctrl+C before that. */
export function keep_cookies() {
  const { cookies } = session.defaultSession;
  cookies.on('changed', () => void cookies.flushStore());
}

/** The maker's sign-in cookies come from other sites than the page; without this mark they would be dropped. */
export function allow_cookies() {
  session.defaultSession.webRequest.onHeadersReceived(({ responseHeaders = {} }, reply) => {
    for (const [name, values] of Object.entries(responseHeaders))
      if (name.toLowerCase() === 'set-cookie') responseHeaders[name] = values.map((v) => `${v};SameSite=None;Secure`);
    reply({ responseHeaders });
  });
}
