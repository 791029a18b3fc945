import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { create_snapshot_context, draw_middle_square } from '../camera_stream.ts';

const SNAPSHOT_SIZE = 300;
/** In ms. */
const PAUSE = 1000;
const PATIENCE = 3000;

/** Once one worker has answered, its code is cached. */
let has_answered = false;

/** Looks for a QR code in the video once a second, until it reads one or the returned function is called. */
export function start_decoding(video: HTMLVideoElement, on_text: (text: string) => void) {
  const context = create_snapshot_context(SNAPSHOT_SIZE);
  const worker = new Worker(new URL('./qr_worker.ts', import.meta.url), { type: 'module' });
  const decode_once = () => {
    draw_middle_square(context, video);
    const snapshot = context.getImageData(0, 0, SNAPSHOT_SIZE, SNAPSHOT_SIZE);
    worker.postMessage(snapshot, [snapshot.data.buffer]);
  };
  let timer = setTimeout(() => {
    if (!has_answered) show_error_toast('qrscan/camera_slow_network');
  }, PATIENCE);
  worker.onmessage = ({ data: text }: MessageEvent<string>) => {
    has_answered = true;
    clearTimeout(timer);
    if (text) on_text(text);
    else timer = setTimeout(decode_once, PAUSE);
  };
  decode_once();
  return () => {
    clearTimeout(timer);
    worker.terminate();
  };
}
