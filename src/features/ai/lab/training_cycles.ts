/** The worker's side of a training: each request is one cycle of a few epochs. */
import { Network } from '../network/network.ts';
import { to_network_text } from '../network/network_json.ts';
import { type Sample, Trainer, type TrainerOptions } from '../network/trainer.ts';

export const EPOCHS_PER_CYCLE = 5;

/** What a training from scratch needs. The samples are scaled. Without a learning rate it is automatic. */
export type TrainingSetup = { samples: Sample[]; sizes: number[]; learning_rate?: number };

/** Without a setup, the network of the request before is trained on. */
export type CycleRequest = { run: number; setup?: TrainingSetup };

/** `accuracy` is the mean probability that the network gives to each sample's own class. */
export type CycleReply = { run: number; net: string; accuracy: number; loss: number };

const options_for = (learning_rate?: number): TrainerOptions =>
  learning_rate === undefined
    ? { method: 'adagrad', l2_decay: 0.001, batch_size: 10 }
    : { method: 'sgd', learning_rate, momentum: 0.9, l2_decay: learning_rate / 10, batch_size: 10 };

const round = (figure: number) => Number(figure.toFixed(4));

export function create_cycle_handler() {
  let training: { trainer: Trainer; samples: Sample[] } | undefined;
  return ({ run, setup }: CycleRequest): CycleReply => {
    if (setup) {
      const trainer = new Trainer(Network.untrained(setup.sizes), options_for(setup.learning_rate));
      training = { trainer, samples: setup.samples };
    }
    if (!training) throw new Error('There is no training to continue.');
    const { trainer, samples } = training;
    const loss = trainer.train(samples, EPOCHS_PER_CYCLE);
    const own_probability = ({ input, class_index }: Sample) => trainer.network.forward(input)[class_index] ?? 0;
    const accuracy = samples.reduce((sum, sample) => sum + own_probability(sample), 0) / samples.length;
    // Too high a learning rate can leave no numbers at all.
    return {
      run,
      net: to_network_text(trainer.network),
      accuracy: round(accuracy || 0),
      loss: loss <= 1 ? round(loss) : 0.9999,
    };
  };
}
