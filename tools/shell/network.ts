import { EventEmitter, once } from 'node:events';
import { answer_page, BRIDGE } from './bridge.ts';
import { chrome, HOST } from './shared.ts';

const handlers = new Map<string, (request: Request) => Response | Promise<Response>>();
export const protocol = {
  registerSchemesAsPrivileged: () => {},
  handle: (scheme: string, handler: (request: Request) => Response) => void handlers.set(scheme, handler),
};

type Headers = Record<string, string[]>;
type Details = { url: string; method?: string; responseHeaders?: Headers };
type Answer = { cancel?: boolean; redirectURL?: string; responseHeaders?: Headers };
type Listener = (details: Details, reply: (answer: Answer) => void) => void;
const web_request = new Map<string, { urls: RegExp[]; listener: Listener }>();
const on_web_request =
  (name: string) =>
  (filter: { urls: string[] } | Listener, listener = filter as Listener) => {
    const urls = ('urls' in filter ? filter.urls : ['*']).map(
      (u) => new RegExp(`^${u.replace(/[.+?^${}()|[\]\\]/g, '\\$&').replaceAll('*', '.*')}$`),
    );
    web_request.set(name, { urls, listener });
  };
async function ask_listener(name: string, details: Details): Promise<Answer> {
  const entry = web_request.get(name);
  if (!entry?.urls.some((u) => u.test(details.url))) return {};
  return new Promise((reply) => entry.listener(details, reply));
}
class Session extends EventEmitter {
  webRequest = {
    onBeforeRequest: on_web_request('request'),
    onHeadersReceived: on_web_request('headers'),
  };
  cookies = new EventEmitter();
  // Permissions are granted to all pages when Chromium starts.
  setPermissionRequestHandler() {}
  setPermissionCheckHandler() {}
}
export const session = { defaultSession: new Session() };

/** The page address that stands for an address of a custom scheme, and back. */
export const to_page = (url: string) => {
  const { protocol: scheme, host, pathname, search, hash } = new URL(url);
  return handlers.has(scheme.slice(0, -1))
    ? `https://${host}.${scheme.slice(0, -1)}${HOST}${pathname}${search}${hash}`
    : url;
};
export const from_page = (url: string) => url.replace(/^https:\/\/([^/]+)\.([^./]+)\.scheme\.localhost/, '$2://$1');

/** The Set-Cookie lines of a response, which Chromium leaves out of the intercepted one. */
export const raw_headers = new Map<string, Record<string, string>>();
export const raw_arrivals = new EventEmitter().setMaxListeners(0);
async function raw_cookies(id: string) {
  if (!raw_headers.has(id)) await once(raw_arrivals, id, { signal: AbortSignal.timeout(100) }).catch(() => {});
  const entry = Object.entries(raw_headers.get(id) ?? {}).find(([name]) => name.toLowerCase() === 'set-cookie');
  raw_headers.delete(id);
  return entry?.[1].split('\n');
}

async function store_cookies(url: string, lines: string[]) {
  for (const line of lines) {
    const [pair = '', ...rest] = line.split(/;\s*/);
    const at = new Map(rest.map((r) => [r.replace(/=.*/, '').toLowerCase(), r.slice(r.indexOf('=') + 1)]));
    const lasts = at.has('max-age')
      ? Date.now() + Number(at.get('max-age')) * 1000
      : Date.parse(at.get('expires') ?? '');
    await chrome.cdp.send('Storage.setCookies', {
      cookies: [
        {
          url,
          name: pair.slice(0, pair.indexOf('=')),
          value: pair.slice(pair.indexOf('=') + 1),
          domain: at.get('domain'),
          path: at.get('path'),
          secure: at.has('secure'),
          httpOnly: at.has('httponly'),
          sameSite: at.get('samesite') as 'None' | undefined,
          expires: Number.isNaN(lasts) ? undefined : lasts / 1000,
        },
      ],
    });
  }
}

/** What is used of Chromium's event. */
type PausedRequest = {
  requestId: string;
  /** Of the request in the `Network` events. */
  networkId?: string;
  request: { url: string; method: string; headers: Record<string, string>; postData?: string };
  responseStatusCode?: number;
  responseErrorReason?: string;
  responseHeaders?: { name: string; value: string }[];
};

export async function on_request({ requestId, request, ...event }: PausedRequest) {
  const fulfil = async (response: Response) =>
    chrome.cdp.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: response.status,
      responseHeaders: [...response.headers].map(([name, value]) => ({ name, value })),
      body: Buffer.from(await response.arrayBuffer()).toString('base64'),
    });
  if (event.responseStatusCode) {
    const responseHeaders: Headers = {};
    for (const { name, value } of event.responseHeaders ?? [])
      responseHeaders[name] = [...(responseHeaders[name] ?? []), value];
    const cookies = event.networkId && (await raw_cookies(event.networkId));
    if (cookies) responseHeaders['set-cookie'] = cookies;
    const answer = await ask_listener('headers', { url: request.url, responseHeaders });
    // Chromium has judged the cookies of the response already, so those of the answer are stored here.
    for (const [name, values] of Object.entries(answer.responseHeaders ?? {}))
      if (name.toLowerCase() === 'set-cookie') await store_cookies(request.url, values);
    return chrome.cdp.send('Fetch.continueRequest', { requestId });
  }
  if (event.responseErrorReason) return chrome.cdp.send('Fetch.continueRequest', { requestId });
  if (request.url.startsWith(BRIDGE))
    return fulfil(await answer_page(request.url.slice(BRIDGE.length), request.postData));
  const { cancel, redirectURL } = await ask_listener('request', {
    url: from_page(request.url),
    method: request.method,
  });
  if (cancel) return chrome.cdp.send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' });
  const url = redirectURL ?? from_page(request.url);
  const [scheme = ''] = url.split(':');
  const handler = handlers.get(scheme);
  if (handler) return fulfil(await handler(new Request(url, { method: request.method, headers: request.headers })));
  if (redirectURL) return fulfil(new Response(null, { status: 307, headers: { location: redirectURL } }));
  return chrome.cdp.send('Fetch.continueRequest', { requestId });
}
