/**
 * Draws what might take forever in a frame with a process of its own: the page goes on meanwhile, and the process can be
 * ended.
 */
import { create_task_queue } from '../utils/task_queue.ts';
import script from './sandbox_script.js?raw';

/** Of the longer side, in pixels. */
const SIDE = 1024;
/** Ms. What is drawn more quickly does not hold up the page, either. */
const QUICK = 100;
/** Ms, for a frame that should answer at once. */
const PATIENCE = 10_000;
const GRACE = 50;

export type Drawing = {
  width: number;
  height: number;
  /** Ms. */
  time: number;
  /** Of a drawing that takes long or moves. */
  bitmap?: Blob;
};

async function open_frame() {
  const element = document.createElement('iframe');
  // Without an origin it can read nothing of the page's.
  element.sandbox.add('allow-scripts');
  // Browsers give the process of a frame that is out of sight less time.
  element.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 1px; height: 1px; border: 0; opacity: 0';
  element.inert = true;
  element.srcdoc = `<script>${script}</script>`;
  await new Promise((resolve) => {
    element.onload = resolve;
    document.body.append(element);
  });
  const { port1: port, port2 } = new MessageChannel();
  element.contentWindow?.postMessage('', '*', [port2]);
  return {
    /** Gives nothing when there is no answer within the limit in ms. */
    ask<T>(question: unknown, limit: number) {
      const answer = new Promise<T | undefined>((resolve) => {
        port.onmessage = ({ data }) => resolve(data);
        // An answer may have waited for a busy page as long as the end of the time has.
        setTimeout(() => setTimeout(resolve, GRACE), limit);
      });
      port.postMessage(question);
      return answer;
    },
    close() {
      port.close();
      element.remove();
    },
  };
}
type Frame = Awaited<ReturnType<typeof open_frame>>;

let opened: Promise<Frame> | undefined;

function the_frame() {
  opened ??= open_frame();
  return opened;
}

/** Whether the frame works while the page is busy for so long (ms). */
async function works_meanwhile({ ask }: Frame, busy_for: number) {
  const answered_at = ask<number>('now', PATIENCE);
  const end = Date.now() + busy_for;
  while (Date.now() < end);
  return ((await answered_at) ?? Infinity) < end;
}

async function has_own_process() {
  const frame = await the_frame();
  await frame.ask('now', PATIENCE);
  // On a busy computer the first answers may come late.
  for (const time of [10, 20, 40, 80, 160]) if (await works_meanwhile(frame, time)) return true;
  return false;
}

let is_safe: Promise<boolean> | undefined;

/** Some browsers, mostly on phones, keep the frame in the page's process. */
export function has_sandbox() {
  is_safe ??= has_own_process();
  return is_safe;
}

const in_turn = create_task_queue();

/**
 * Draws the SVG of a data URL. Gives 'late' when it takes longer than the limit in ms, which is asked for when its turn
 * comes, and 'broken' when it is none.
 */
export const draw_in_sandbox = (url: string, is_moving: boolean, get_limit: () => number) =>
  in_turn(async () => {
    const limit = get_limit();
    if (limit === 0) return 'late';
    const frame = await the_frame();
    const answer = await frame.ask<Drawing | 'broken'>({ url, side: SIDE, quick: is_moving ? 0 : QUICK }, limit);
    if (answer) return answer;
    frame.close();
    opened = undefined;
    return 'late';
  });
