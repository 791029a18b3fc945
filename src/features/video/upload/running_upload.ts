let running: AbortController | undefined;

/** Gives the signal that cancels the upload of a clip; there is one at a time. */
export function start_video_upload() {
  running = new AbortController();
  return running.signal;
}

export const cancel_video_upload = () => running?.abort();
