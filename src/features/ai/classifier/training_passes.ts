import { read_network, to_network_text } from '../network/network_json.ts';
import { type Sample, Trainer } from '../network/trainer.ts';

export const PASSES_PER_TRAINING = 20;

/** The samples are scaled. */
export type TrainingRequest = { network: string; samples: Sample[] };

/** One run of the train block: from the JSON text of a network to that of the trained one. */
export function train_passes({ network: text, samples }: TrainingRequest): string {
  const network = read_network(text);
  if (!network) throw new Error('That is no network.');
  new Trainer(network, { method: 'adagrad', l2_decay: 0.001, batch_size: 20 }).train(samples, PASSES_PER_TRAINING);
  return to_network_text(network);
}
