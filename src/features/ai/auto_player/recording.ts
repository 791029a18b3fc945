import type { Network } from '../network/network.ts';
import { type Sample, Trainer } from '../network/trainer.ts';

/** At most one sample is kept in so many ms. */
const SAMPLE_INTERVAL = 50;
const ITERATIONS = 500;

function shuffled<T>(items: T[]) {
  const keyed = items.map((item) => ({ item, key: Math.random() }));
  return keyed.sort((a, b) => a.key - b.key).map(({ item }) => item);
}

/** What a player did in which situation, for a network to imitate. A sample's class is the index of the action. */
export class Recording {
  private readonly samples: Sample[] = [];
  /** The index of the action that does nothing. A player does nothing most of the time, which must not prevail. */
  private readonly idle: number;
  private pending: Sample | undefined;
  private last_time = -Infinity;

  constructor(idle: number) {
    this.idle = idle;
  }

  /** A sample that comes too soon waits, and is kept in place of a later one. Gives the one that was kept. */
  record(offered: Sample, time: number): Sample | undefined {
    const sample = this.pending ?? offered;
    const is_too_soon = time - this.last_time < SAMPLE_INTERVAL;
    this.pending = is_too_soon ? sample : undefined;
    if (is_too_soon) return undefined;
    this.last_time = time;
    if (sample.class_index === this.idle && this.count_of(this.idle) >= this.most_of_an_action()) return undefined;
    this.samples.push(sample);
    return sample;
  }

  /** Trains the network by back-propagation, and tells how many iterations that took. */
  train(network: Network): number {
    const most = this.most_of_an_action();
    const idle = this.samples.filter(({ class_index }) => class_index === this.idle);
    const kept = idle.length >= most ? Math.floor((0.8 + 0.2 * Math.random()) * most) : idle.length;
    const dropped = new Set(idle.slice(kept));
    const samples = shuffled(this.samples.filter((sample) => !dropped.has(sample)));
    if (samples.length === 0) return 0;
    const options = { method: 'sgd', learning_rate: 0.01, momentum: 0.1, batch_size: 10, l2_decay: 0.01 } as const;
    new Trainer(network, options).train(samples, ITERATIONS);
    return ITERATIONS;
  }

  private count_of = (action: number) => this.samples.filter(({ class_index }) => class_index === action).length;

  private most_of_an_action() {
    const actions = new Set(this.samples.map(({ class_index }) => class_index));
    actions.delete(this.idle);
    return Math.max(0, ...[...actions].map(this.count_of));
  }
}
