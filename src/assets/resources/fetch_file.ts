const PATIENCE = 10_000;

/** Ms before each attempt at a file for which nobody waits. A line or a server that is down is mostly back by then. */
export const FETCH_ATTEMPTS = [0, 1000, 3000, 10_000, 30_000];

/** When the last part of any file arrived. */
let last_arrival = 0;

/**
 * Fetches a file; gives nothing when the server answers without it. It is given up when the line falls silent, and not
 * because it is slow: the images of a large project arrive beside each other.
 */
export async function fetch_file(url: string, cancelled = new AbortController().signal): Promise<Blob | undefined> {
  const silence = new AbortController();
  const start = Date.now();
  const listen = () => {
    const silent_for = Date.now() - Math.max(start, last_arrival);
    if (silent_for >= PATIENCE) silence.abort(new Error('The server does not answer'));
    else timer = setTimeout(listen, PATIENCE - silent_for);
  };
  let timer = setTimeout(listen, PATIENCE);
  try {
    const response = await fetch(url, { signal: AbortSignal.any([cancelled, silence.signal]) });
    if (response.status !== 200) return undefined;
    const parts: Uint8Array<ArrayBuffer>[] = [];
    const reader = response.body?.getReader();
    for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
      last_arrival = Date.now();
      parts.push(part.value);
    }
    return new Blob(parts, { type: response.headers.get('content-type') ?? '' });
  } finally {
    clearTimeout(timer);
  }
}
