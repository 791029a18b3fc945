/**
 * Draws what might take forever in a frame with a process of its own: the page goes on meanwhile, and the process can be
 * ended.
 */
import script from './sandbox_script.js?raw';

/** Ms, for a frame that should answer at once. */
const PATIENCE = 10_000;
const GRACE = 50;

/**
 * The longer side of the bitmap in pixels; the ms in which an image must be drawn to need none, as it does not hold up the
 * page, either; and the ms after which it is given up. On a busy computer the slowest good ones need some of them.
 */
const kinds = {
  /** Of a plain drawing, only the pixels take time. There are sixteen times as many in full size. */
  small: { side: 256, quick: 10, limit: 8000, is_load_free: true },
  still: { side: 1024, quick: 100, limit: 8000 },
  changing: { side: 1024, quick: 0, limit: 8000 },
  /** It always comes to an end. */
  bitmap: { side: 2048, quick: 0, limit: 30_000 },
};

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
    /** Gives nothing when there is no answer within the limit in ms, or before the signal aborts. */
    ask<T>(question: unknown, limit: number, signal?: AbortSignal) {
      const answer = new Promise<T | undefined>((resolve) => {
        port.onmessage = ({ data }) => resolve(data);
        // An answer may have waited for a busy page as long as the end of the time has.
        setTimeout(() => setTimeout(resolve, GRACE), limit);
        signal?.addEventListener('abort', () => resolve(undefined), { once: true });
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

let small: { url: string; tell: (is_quick: boolean) => void }[] = [];

/**
 * Whether a plain drawing is drawn in a moment. All that wait are tried at once, ahead of others: most projects have many,
 * and on a busy computer each answer takes its time. When one holds them up, none counts as quick.
 */
export function is_quick_when_small(url: string) {
  const answer = new Promise<boolean>((tell) => small.push({ url, tell }));
  void in_turn({ late: -1 }, async () => {
    const asked = small;
    small = [];
    if (asked.length === 0) return;
    const frame = await the_frame();
    const questions = asked.map(({ url }) => ({ url, ...kinds.small }));
    const drawings = await frame.ask<(Drawing | 'broken')[]>(questions, kinds.small.limit);
    if (!drawings) end_frame(frame);
    for (const [index, { tell }] of asked.entries()) {
      const drawing = drawings?.[index] ?? 'broken';
      tell(drawing !== 'broken' && !drawing.bitmap);
    }
  });
  return answer;
}
