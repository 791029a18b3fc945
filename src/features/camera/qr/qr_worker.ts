/** Answers a snapshot with the text of the QR code in it, or with the empty text. */
import decode from 'jsqr';

self.onmessage = ({ data: { data, width, height } }: MessageEvent<ImageData>) =>
  self.postMessage(decode(data, width, height)?.data ?? '');
