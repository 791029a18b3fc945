import { MAX_RUNNING_UPLOADS } from './cdn_upload_constants.ts';

let running = 0;
const waiting: (() => void)[] = [];

/** Starts an upload as soon as the page has a place for it, in the order of asking. */
export async function within_upload_limit<T>(upload: () => Promise<T>): Promise<T> {
  if (running >= MAX_RUNNING_UPLOADS) await new Promise<void>((start) => waiting.push(start));
  else running += 1;
  try {
    return await upload();
  } finally {
    // The place goes straight to the next one, so that nobody slips in between.
    const next = waiting.shift();
    if (next) next();
    else running -= 1;
  }
}
