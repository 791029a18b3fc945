import { page_storage } from '#app/utils/page_storage.ts';

/** When this build was made, in milliseconds since 1970. */
declare const BUILD_TIMESTAMP: string;

const STAMP_KEY = '__BUILD_TIMESTAMP__';

/** Tells the worker to keep this build's files, and first to forget those of an older one. */
export async function _init_sw() {
  const workers = navigator.serviceWorker;
  try {
    Object.assign(window, { registration: await workers.register('./tavlon.sw?publicPath=./') });
  } catch (error) {
    return console.error(error);
  }
  const { active } = await workers.ready;
  if (page_storage.get(STAMP_KEY) !== BUILD_TIMESTAMP) {
    page_storage.set(STAMP_KEY, BUILD_TIMESTAMP);
    active?.postMessage('clear_cache');
    // The network may be gone before a second visit.
    active?.postMessage(performance.getEntriesByType('resource').map(({ name }) => name));
  }
  active?.postMessage('cache_app');
}
