import axios, { AxiosError, type AxiosRequestConfig } from 'axios';

/** Ms without a sign of life: while bytes are on their way, and until the answer to the last one. */
const PATIENCE = { sending: 20_000, answer: 120_000 };

/**
 * Sends a file to a store. The request is given up when the line falls silent, and not because it is slow: a store behind
 * a firewall would never answer.
 */
export async function post_file(url: string, data: FormData | Blob, config: AxiosRequestConfig) {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listen = (patience: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(), patience);
  };
  listen(PATIENCE.sending);
  try {
    return await axios.post(url, data, {
      ...config,
      signal: AbortSignal.any([silence.signal, ...(config.signal ? [config.signal as AbortSignal] : [])]),
      onUploadProgress(event) {
        listen(event.progress === 1 ? PATIENCE.answer : PATIENCE.sending);
        config.onUploadProgress?.(event);
      },
    });
  } catch (error) {
    // Whoever cancels an upload hears nothing more of it; this one has failed.
    throw silence.signal.aborted ? new AxiosError('The store does not answer.', AxiosError.ECONNABORTED) : error;
  } finally {
    clearTimeout(timer);
  }
}
