/**
 * Reads and draws what might take forever in a frame with a process of its own: the page goes on meanwhile, and the process can be
 * ended.
 */
import type { Drawing, DrawRequest, QuickRequest } from './sandbox_script.ts';
import script from './sandbox_script.ts?bundled';

/** Ms, for a frame that should answer at once. */
const PATIENCE = 10_000;
const GRACE = 50;

/**
 * The longer side of the bitmap in pixels; the ms in which an image must be drawn to need none, as it does not hold up the
 * page, either; and the ms after which it is given up. On a busy computer the slowest good ones need some of them.
 */
const kinds = {
  /** Of a plain drawing, only the pixels take time. There are sixteen times as many in full size. */
  small: { side: 256, quick: 10, limit: 8000 },
  still: { side: 1024, quick: 100, limit: 8000 },
  changing: { side: 1024, quick: 0, limit: 8000 },
  /** It always comes to an end. */
  bitmap: { side: 2048, quick: 0, limit: 30_000 },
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
  // Unlike a message to the window, one to a port is on its way at once, however busy the page is.
  const { port1: frame, port2: door } = new MessageChannel();
  element.contentWindow?.postMessage('', '*', [door]);
  const closing = new AbortController();
  let last: Promise<unknown> = Promise.resolve();
  return {
    /** Gives nothing when there is no answer within the limit in ms after the one before, or before the signal aborts. */
    async ask<T>(question: 'time' | DrawRequest | QuickRequest, limit: number, signal?: AbortSignal) {
      const { port1: port, port2 } = new MessageChannel();
      const before = last;
      const answer = new Promise<T | undefined>((resolve) => {
        port.onmessage = ({ data }) => resolve(data);
        // An answer may have waited for a busy page as long as the end of the time has.
        void before.then(() => setTimeout(() => setTimeout(resolve, GRACE), limit));
        for (const end of [signal, closing.signal])
          end?.addEventListener('abort', () => resolve(undefined), { once: true });
      });
      last = answer;
      frame.postMessage(question, [port2]);
      return answer.finally(() => port.close());
    },
    close() {
      closing.abort();
      frame.close();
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

/** Whether the frame answers while the page is busy for so long (ms). The other way round, other work would disturb it. */
async function works_meanwhile({ ask }: Frame, busy_for: number) {
  const answer = ask<number>('time', PATIENCE);
  const end = Date.now() + busy_for;
  while (Date.now() < end);
  return ((await answer) ?? end) < end;
}

async function has_own_process() {
  const frame = await the_frame();
  // On a busy computer the frame may stand still by chance.
  for (const time of [10, 20, 40, 80]) if (await works_meanwhile(frame, time)) return true;
  return false;
}

let is_safe: Promise<boolean> | undefined;

/** Some browsers, mostly on phones, keep the frame in the page's process. As "no" may be chance, the next file asks again. */
export function has_sandbox() {
  is_safe ??= in_turn({ late: 0 }, has_own_process).then((answer) => {
    if (!answer) is_safe = undefined;
    return answer;
  });
  return is_safe;
}

/** A file with SVGs of which so many were late. */
type SvgFile = { late: number; stopped?: AbortSignal };

const waiting: { file: SvgFile; start: () => void }[] = [];
let is_busy = false;

/** All frames share a process, so one draws after another. The more of a file were late, the longer its others wait. */
async function in_turn<T>(file: SvgFile, task: () => Promise<T>) {
  if (is_busy) await new Promise<void>((start) => waiting.push({ file, start }));
  is_busy = true;
  try {
    return await task();
  } finally {
    const fewest = Math.min(...waiting.map((other) => other.file.late));
    const next = waiting.findIndex((other) => other.file.late === fewest);
    const [first] = next < 0 ? [] : waiting.splice(next, 1);
    if (first) first.start();
    else is_busy = false;
  }
}

/** After a drawing that holds up its process. */
function end_frame(frame: Frame) {
  frame.close();
  opened = undefined;
}

/** Draws the image of a data URL. Gives 'late' when it takes too long, and 'broken' when it is none. */
export const draw_in_sandbox = (url: string, kind: 'still' | 'changing' | 'bitmap', file: SvgFile) =>
  in_turn(file, async () => {
    const frame = await the_frame();
    if (file.stopped?.aborted) return 'late';
    const answer = await frame.ask<Drawing | 'broken'>({ url, ...kinds[kind] }, kinds[kind].limit, file.stopped);
    if (answer) return answer;
    file.late += 1;
    end_frame(frame);
    return 'late';
  });

let asked: { source: string; url: string; stopped?: AbortSignal; tell: (is_quick: boolean) => void }[] = [];

/**
 * Whether an SVG is plain, and its image drawn in a moment. All that wait are tried at once, ahead of others: most projects
 * have many, and on a busy computer each answer takes its time. What is still to be answered when one holds them up does
 * not count as quick.
 */
export function is_quick_in_sandbox(source: string, url: string, stopped?: AbortSignal) {
  const answer = new Promise<boolean>((tell) => asked.push({ source, url, stopped, tell }));
  void in_turn({ late: -1 }, async () => {
    const questions = asked;
    asked = [];
    if (questions.length === 0) return;
    const frame = await the_frame();
    const answers = questions.map(async ({ source, url, stopped, tell }) => {
      const question = { source, url, ...kinds.small };
      const is_quick = !stopped?.aborted && (await frame.ask<boolean>(question, question.limit, stopped));
      if (is_quick === undefined) frame.close();
      tell(is_quick ?? false);
      return is_quick;
    });
    if ((await Promise.all(answers)).includes(undefined)) end_frame(frame);
  });
  return answer;
}
