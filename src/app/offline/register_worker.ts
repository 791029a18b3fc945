import { page_storage } from '#app/utils/page_storage.ts';

/** When this build was made, in milliseconds since 1970. */
declare const BUILD_TIMESTAMP: string;

const STAMP_KEY = '__BUILD_TIMESTAMP__';

/** Tells the worker to keep this build's files, or first to forget those of an older one. */
export async function _init_sw() {
  const worker = navigator.serviceWorker;
  try {
    Object.assign(window, { registration: await worker.register('./tavlon.sw?publicPath=./') });
  } catch (error) {
    console.error(error);
  }
  const is_new_build = page_storage.get(STAMP_KEY) !== BUILD_TIMESTAMP;
  if (is_new_build) page_storage.set(STAMP_KEY, BUILD_TIMESTAMP);
  worker.controller?.postMessage(is_new_build ? 'clear_cache' : 'cache_app');
}
