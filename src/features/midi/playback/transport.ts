/** The one clock of all pieces. A timer only wakes them; every time comes from the audio clock, so nothing drifts. */
import { get_output } from './audio_output.ts';

const TICK_MS = 10;

type Tick = (now: number) => void;

const ticks = new Set<Tick>();
let timer: ReturnType<typeof setInterval> | undefined;

function run_ticks() {
  const now = get_output().context.currentTime;
  for (const tick of ticks) tick(now);
}

/** Pieces that join in the same frame get the same first time, and so play together. */
export function join_transport(tick: Tick) {
  ticks.add(tick);
  timer ??= setInterval(run_ticks, TICK_MS);
  // A busy page, as at the start of a run, keeps its timers waiting.
  queueMicrotask(run_ticks);
}

export function leave_transport(tick: Tick) {
  ticks.delete(tick);
  if (ticks.size > 0) return;
  clearInterval(timer);
  timer = undefined;
}
