/** Browsers take the microphone away from pages that are not secure. */
const is_supported = () => typeof navigator.mediaDevices?.getUserMedia === 'function';

/** Noise suppression takes held tones for noise, and automatic gain would even out the loudness. */
const CONSTRAINTS = { audio: { echoCancellation: true, noiseSuppression: false, autoGainControl: false } };

/**
 * Opens the microphone in an audio context of its own, if the browser can at that rate. Aborting `signal` releases both,
 * also when the user has not yet answered the browser's question; the promise then rejects.
 */
export async function open_microphone(signal: AbortSignal, sampleRate?: number): Promise<MediaStreamAudioSourceNode> {
  if (!is_supported()) throw new DOMException('This page cannot record.', 'NotSupportedError');
  const stream = await navigator.mediaDevices.getUserMedia(CONSTRAINTS);
  const stop_tracks = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  if (signal.aborted) stop_tracks();
  signal.throwIfAborted();
  signal.addEventListener('abort', stop_tracks);
  const listen = (options?: AudioContextOptions) => {
    const context = new AudioContext(options);
    signal.addEventListener('abort', () => void context.close());
    return context.createMediaStreamSource(stream);
  };
  try {
    return listen({ sampleRate });
  } catch {
    // Firefox 140 takes no microphone at another rate than the system's.
    return listen();
  }
}
