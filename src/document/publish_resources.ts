import { isAxiosError } from 'axios';
import { v4 as new_id } from 'uuid';
import { ask_to_sign_in, is_signed_out } from '#app/ask_to_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, show_toast } from '#app/store/toast_state.ts';
import { settles, when } from '#app/store/when.ts';
import { sleep } from '#app/utils/sleep.ts';
import { MAX_RUNNING_UPLOADS } from '#assets/resources/cdn_upload_constants.ts';
import { is_shared_live } from './is_shared_live.ts';

/** Ms */
const RETRY_AFTER = 2000;
/** Ms. Who waits for longer is told what for. */
const NOTICE_AFTER = 3000;
/** Ms. A line that only stalls is mostly back by then, or known to be lost. */
const PATIENCE = 30_000;

/** An image or a sound on its way into the project. */
export type NewResource = {
  /** Where co-editors find it; empty until it is known. */
  url: string;
  /** Unset when there is nothing to upload. */
  upload?: () => Promise<string>;
};

/** No answer has come, or nobody would sign in: the file itself was not refused, and another one would fare no better. */
export const is_line_failure = (error: unknown): boolean =>
  isAxiosError(error)
    ? !error.response || is_signed_out(error)
    : error instanceof Error && is_line_failure(error.cause);

/** Gives the function that ends the notice. */
function tell_when_slow() {
  const id = new_id();
  const notice = show_toast({ id, content: 'audio/upload_status/uploading', type: 'loading', timeout: false });
  const timer = setTimeout(() => app_store.dispatch(notice), NOTICE_AFTER);
  return () => {
    clearTimeout(timer);
    app_store.dispatch(hide_toast(id));
  };
}

/**
 * Gives the URL, or the empty text once the connection is lost. A line that stalls loses uploads long before that is
 * known: they are tried again for a while.
 */
async function upload_while_live(upload: () => Promise<string>): Promise<string> {
  const start = Date.now();
  const { happens: is_offline, stop } = when(() => !is_shared_live());
  try {
    while (is_shared_live()) {
      try {
        const url = await Promise.race([upload(), is_offline]);
        if (url === '') throw new Error('Nobody is signed in.');
        return url ?? '';
      } catch (error) {
        if (is_signed_out(error)) {
          if (await ask_to_sign_in()) continue;
          throw error;
        }
        if (!is_line_failure(error) || Date.now() - start >= PATIENCE) throw error;
      }
      await Promise.race([sleep(RETRY_AFTER), is_offline]);
    }
    return '';
  } finally {
    stop();
  }
}

/** As many at a time as the page has places for: on a slow line each takes seconds. */
async function upload_together(resources: NewResource[]) {
  const end_notice = tell_when_slow();
  try {
    for (let start = 0; start < resources.length; start += MAX_RUNNING_UPLOADS) {
      const uploads = resources.slice(start, start + MAX_RUNNING_UPLOADS).map(async (resource) => {
        if (resource.upload) resource.url = await upload_while_live(resource.upload);
      });
      await Promise.all(uploads);
    }
  } finally {
    end_notice();
  }
}

/** A project that opens has not all its parts yet. The load of a shared document follows the one that has found the work. */
function is_document_in_place() {
  const { loader_state, project_state } = app_store.get_state();
  return !loader_state.is_show && !project_state.is_coll_doc_outdated;
}

/**
 * Resolves when what is written into the document stays there: at once, unless another one is about to take its place.
 * An unfinished drawing, piece or list outlasts that, and may be saved during it.
 */
export const document_is_in_place = () => settles(is_document_in_place);

/**
 * Gives new images and sounds the URLs that co-editors need, and resolves when their records can be written: at once,
 * for the next moment may be another. Without a connection URLs may be empty; they go out with the offline edits. Rejects
 * when an upload does not get through, so that the user can be told and try again.
 */
export async function publish_resources(resources: NewResource[]) {
  const is_needed = ({ url, upload }: NewResource) => is_shared_live() && !url && upload !== undefined;
  do {
    await upload_together(resources.filter(is_needed));
    await document_is_in_place();
  } while (resources.some(is_needed));
}
