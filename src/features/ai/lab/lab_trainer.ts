import { type CycleReply, type CycleRequest, EPOCHS_PER_CYCLE, type TrainingSetup } from './training_cycles.ts';

/** An automatic training ends when it is this good … */
const GOAL = { accuracy: 0.95, loss: 0.05 };
/** … or has gained less than this over so many cycles. */
const PLATEAU = { cycles: 100, gain: 0.0001 };
/** Most is learned in the first cycles: they are spaced out to be watched. The long rest runs at full speed. */
const WATCHED_CYCLES = 100;
/** Ms from one shown cycle to the next. */
const FRAME = 16;

export type Figures = { accuracy: number; loss: number };

export type Round = { epochs: number; net: string; history: readonly Figures[]; is_last: boolean };

type Listener = { on_round(round: Round): void; on_failure(): void };

export function has_settled(history: readonly Figures[]) {
  const now = history.at(-1);
  if (!now) return false;
  if (now.accuracy >= GOAL.accuracy && now.loss <= GOAL.loss) return true;
  const before = history.length > PLATEAU.cycles + 1 && history.at(-1 - PLATEAU.cycles);
  return Boolean(before && before.loss - now.loss < PLATEAU.gain && now.accuracy - before.accuracy < PLATEAU.gain);
}

/** Drives the training worker cycle by cycle, and decides when a run ends. */
export class AILabTrainer {
  private readonly listener: Listener;
  private worker: Worker | undefined;
  /** The number of the run whose replies count. */
  private run = 0;
  private history: Figures[] = [];
  private epochs = 0;
  /** Where a run in custom mode ends; an automatic one has no such count. */
  private last_epoch: number | undefined;
  private should_stop = false;
  private shown_at = 0;
  private pause: ReturnType<typeof setTimeout> | undefined;

  constructor(listener: Listener) {
    this.listener = listener;
  }

  /** Whether the worker holds a network that can be trained further. */
  get can_continue() {
    return this.history.length > 0;
  }

  /** With a setup from scratch, else where the last run ended. Without `epochs` it runs until the model has settled. */
  start(setup: TrainingSetup | undefined, epochs?: number) {
    if (setup) this.discard();
    this.last_epoch = epochs && this.epochs + epochs;
    this.should_stop = false;
    this.send({ run: this.run, setup });
  }

  /** The run ends with the cycle that is under way. */
  stop() {
    this.should_stop = true;
  }

  /** Forgets the training. A reply that is still on its way is dropped. */
  discard() {
    clearTimeout(this.pause);
    this.run++;
    this.history = [];
    this.epochs = 0;
  }

  dispose() {
    this.discard();
    this.worker?.terminate();
    this.worker = undefined;
  }

  private send(request: CycleRequest) {
    if (!this.worker) {
      this.worker = new Worker(new URL('./training_worker.ts', import.meta.url), { type: 'module' });
      this.worker.onmessage = ({ data }: MessageEvent<CycleReply>) => this.take(data);
      this.worker.onerror = () => {
        this.dispose();
        this.listener.on_failure();
      };
    }
    this.worker.postMessage(request);
  }

  private take({ run, net, accuracy, loss }: CycleReply) {
    if (run !== this.run) return;
    this.history.push({ accuracy, loss });
    const { epochs, history, last_epoch } = this;
    const is_last = this.should_stop || (last_epoch === undefined ? has_settled(history) : epochs >= last_epoch);
    const is_watched = history.length <= WATCHED_CYCLES;
    if (!is_last) {
      this.epochs += EPOCHS_PER_CYCLE;
      if (is_watched) this.pause = setTimeout(() => this.send({ run }), FRAME);
      else this.send({ run });
    }
    if (!is_last && !is_watched && performance.now() - this.shown_at < FRAME) return;
    this.listener.on_round({ epochs, net, history: [...history], is_last });
    this.shown_at = performance.now();
  }
}
