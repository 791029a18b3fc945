import { encodeGif, type GifRequest } from './encode_gif.ts';

self.onmessage = ({ data }: MessageEvent<GifRequest>) => self.postMessage(encodeGif(data));
