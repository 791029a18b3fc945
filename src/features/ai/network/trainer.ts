import type { Network } from './network.ts';

export type Sample = { input: readonly number[]; class_index: number };

export type TrainerOptions = { l2_decay: number; batch_size: number } & (
  | { method: 'sgd'; learning_rate: number; momentum: number }
  | { method: 'adagrad' }
);

const ADAGRAD_RATE = 0.01;
const ADAGRAD_EPSILON = 1e-6;

/** Trains a network in place by mini-batch gradient descent. */
export class Trainer {
  readonly network: Network;
  private readonly options: TrainerOptions;
  private readonly gradient: Float64Array;
  /** Per parameter: SGD's last step, or Adagrad's sum of squared gradients. */
  private readonly memory: Float64Array;
  private steps = 0;

  constructor(network: Network, options: TrainerOptions) {
    this.network = network;
    this.options = options;
    this.gradient = new Float64Array(network.parameters.length);
    this.memory = new Float64Array(network.parameters.length);
  }

  /** Goes through the samples in their order, once per epoch. Gives the mean loss of a step. */
  train(samples: readonly Sample[], epochs: number): number {
    let loss = 0;
    for (let epoch = 0; epoch < epochs; epoch++) {
      for (const { input, class_index } of samples) {
        loss += this.network.backward(input, class_index, this.gradient);
        if (++this.steps % this.options.batch_size === 0) loss += this.apply_batch();
      }
    }
    return loss / (epochs * samples.length);
  }

  /** Gives the penalty of the weight decay, which spares the biases. */
  private apply_batch() {
    const { parameters, layers } = this.network;
    const { l2_decay, batch_size } = this.options;
    let penalty = 0;
    for (const { biases_at, weights_at, end } of layers) {
      for (let i = biases_at; i < end; i++) {
        const parameter = parameters[i] ?? 0;
        const decay = i < weights_at ? 0 : l2_decay * parameter;
        penalty += (decay * parameter) / 2;
        parameters[i] = parameter + this.step_for(i, (decay + (this.gradient[i] ?? 0)) / batch_size);
      }
    }
    this.gradient.fill(0);
    return penalty;
  }

  private step_for(index: number, gradient: number) {
    const { options, memory } = this;
    const before = memory[index] ?? 0;
    if (options.method === 'sgd') {
      memory[index] = options.momentum * before - options.learning_rate * gradient;
      return memory[index];
    }
    memory[index] = before + gradient ** 2;
    return (-ADAGRAD_RATE * gradient) / Math.sqrt(memory[index] + ADAGRAD_EPSILON);
  }
}
