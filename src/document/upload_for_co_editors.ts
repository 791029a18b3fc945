import { isAxiosError } from 'axios';
import { app_store } from '#app/store/app_store.ts';
import { sleep } from '#app/utils/sleep.ts';
import { is_shared_live } from './is_shared_live.ts';

/** Ms */
const RETRY_AFTER = 2000;

/** No answer has come: the file itself was not refused. */
const is_line_failure = (error: unknown): boolean =>
  isAxiosError(error) ? !error.response : error instanceof Error && is_line_failure(error.cause);

function wait_for_offline() {
  let stop = () => {};
  const is_offline = new Promise<''>((done) => {
    stop = app_store.subscribe(() => is_shared_live() || done(''));
  });
  return { is_offline, stop };
}

/**
 * Gives the URL that co-editors need of a new image or sound. A line that stalls loses uploads long before the connection
 * counts as lost: they are tried again until it is back. Once it is lost the URL is empty, and goes out with the offline
 * edits.
 */
export async function upload_for_co_editors(upload: () => Promise<string>): Promise<string> {
  const { is_offline, stop } = wait_for_offline();
  try {
    while (is_shared_live()) {
      try {
        return await Promise.race([upload(), is_offline]);
      } catch (error) {
        if (!is_line_failure(error)) throw error;
      }
      await Promise.race([sleep(RETRY_AFTER), is_offline]);
    }
    return '';
  } finally {
    stop();
  }
}
