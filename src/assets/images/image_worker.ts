import { create_task_queue } from '#app/utils/task_queue.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import type { ImageRequests } from './compression_worker.ts';

type Task = keyof ImageRequests;

/** The worker goes when it has had nothing to do for this long (ms): its codecs hold much memory. */
const IDLE_TIME = 1000;

let worker: Worker | undefined;
let idle_timer: ReturnType<typeof setTimeout> | undefined;
let waiting = 0;
const in_turn = create_task_queue();
/** Its code could not be loaded, or it has crashed: nothing more is asked of it, until another import tries again. */
let is_broken = false;

function ask<T extends Task>(task: T, request: ImageRequests[T]['request']) {
  return new Promise<ImageRequests[T]['answer']>((done, fail) => {
    if (is_broken) throw new Error('Images cannot be worked on.');
    worker ??= new Worker(new URL('./compression_worker.ts', import.meta.url), { type: 'module' });
    worker.onmessage = ({ data }) => (data.error ? fail(new Error(data.error)) : done(data.answer));
    worker.onerror = (event) => {
      is_broken = true;
      show_error_toast('bad_network_notice');
      fail(new Error(event.message || 'The worker for images could not be loaded.'));
    };
    worker.postMessage({ task, request });
  });
}

/** Has the worker do something when it is done with all that was asked before. */
export async function ask_image_worker<T extends Task>(task: T, request: ImageRequests[T]['request']) {
  waiting += 1;
  clearTimeout(idle_timer);
  try {
    return await in_turn(() => ask(task, request));
  } finally {
    waiting -= 1;
    if (waiting === 0) idle_timer = setTimeout(end_worker, IDLE_TIME);
  }
}

function end_worker() {
  worker?.terminate();
  worker = undefined;
  is_broken = false;
}
