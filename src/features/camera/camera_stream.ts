/**
 * Plays the camera in the element until the signal aborts, however early that is: no track outlives it. Resolves when
 * the first frame is there; rejects when the camera is refused or missing, or on an abort before that.
 */
export async function play_camera(video: HTMLVideoElement, signal: AbortSignal, constraints?: MediaTrackConstraints) {
  const stream = await navigator.mediaDevices.getUserMedia({ video: constraints ?? true, audio: false });
  const stop = () => {
    for (const track of stream.getTracks()) track.stop();
    if (video.srcObject === stream) video.srcObject = null;
  };
  if (signal.aborted) stop();
  signal.throwIfAborted();
  signal.addEventListener('abort', stop);
  await Object.assign(video, { srcObject: stream, muted: true, playsInline: true }).play();
}

/** Draws the middle square of an image or a video frame over the whole of a square canvas. */
export function draw_middle_square(context: CanvasRenderingContext2D, source: HTMLVideoElement | ImageBitmap) {
  const { width, height } = 'videoWidth' in source ? { width: source.videoWidth, height: source.videoHeight } : source;
  const side = Math.min(width, height);
  const size = context.canvas.width;
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, (width - side) / 2, (height - side) / 2, side, side, 0, 0, size, size);
}

/** A canvas outside the page, whose pixels are to be read. */
export const create_snapshot_context = (width: number, height = width) =>
  Object.assign(document.createElement('canvas'), { width, height }).getContext('2d', {
    willReadFrequently: true,
  }) as CanvasRenderingContext2D;
