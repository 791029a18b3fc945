import { type ComponentType, lazy } from 'react';

/**
 * A component whose code is loaded when it is first drawn. When that fails, a new `lazy_part` loads it again: the
 * browser fetches the code again, and the style sheets that have failed are put back here.
 */
export const lazy_part = <P>(load: () => Promise<ComponentType<P>>) =>
  lazy(async () => {
    await reload_failed_styles();
    return { default: await load() };
  });

/** Known by their error: a link that is still loading has no sheet either, and another chunk is waiting for it. */
const failed_elements = new WeakSet<EventTarget>();
globalThis.addEventListener?.('error', ({ target }) => target && failed_elements.add(target), true);

function reload_failed_styles() {
  const links = [...document.querySelectorAll<HTMLLinkElement>('link[rel="stylesheet"]')];
  const failed = links.filter((link) => failed_elements.has(link));
  const reload = (link: HTMLLinkElement) =>
    new Promise<void>((done, fail) => {
      const again = link.cloneNode() as HTMLLinkElement;
      again.onload = () => done();
      again.onerror = () => fail(new Error(`The style sheet ${link.href} cannot be loaded.`));
      link.replaceWith(again);
    });
  return Promise.all(failed.map(reload));
}
