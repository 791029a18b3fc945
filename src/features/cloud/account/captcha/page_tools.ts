import { VelmoraError } from '../errors.ts';

const loads = new Map<string, Promise<void>>();

/**
 * Resolves when the script has loaded, has failed, or has taken `limit` seconds: the caller looks for what it needs.
 * A second call shares the load; one that came to nothing is tried again.
 */
export function load_script(src: string, id: string, limit = 20) {
  const running = loads.get(id);
  if (running || document.getElementById(id)) return running ?? Promise.resolve();
  const script = Object.assign(document.createElement('script'), { id, src, defer: true });
  const load = new Promise<boolean>((done) => {
    script.onload = () => done(true);
    script.onerror = () => done(false);
    setTimeout(done, limit * 1000, false);
  }).then((is_loaded) => {
    loads.delete(id);
    if (!is_loaded) script.remove();
  });
  loads.set(id, load);
  document.head.append(script);
  return load;
}

/** `attributes.innerHTML` is markup: never pass outside text. */
export async function appendDomNode(
  tag: string,
  { innerHTML = '', ...attributes }: Record<string, string>,
  style = '',
) {
  const element = Object.assign(document.createElement(tag), { innerHTML });
  for (const [name, value] of Object.entries({ ...attributes, style })) element.setAttribute(name, value);
  document.body.append(element);
  return true;
}

export const simpleHash = (text: string) => `yrra-${text}-${Math.floor(Date.now() / 1000)}`;

export const hasProperty = (key: string, object: object) => Object.hasOwn(object, key);

export async function retry<T>(count: number, action: () => Promise<T>): Promise<T> {
  return action().catch(() => {
    if (count > 1) return retry(count - 1, action);
    throw new VelmoraError({ message: 'Get geetest init params fail, please reload the page or try again later.' });
  });
}
