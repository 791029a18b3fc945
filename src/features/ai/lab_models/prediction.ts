import type { Network } from '../network/network.ts';
import { read_network } from '../network/network_json.ts';
import { scale_row } from '../network/scaling.ts';
import type { ModelState } from './model_record.ts';

/** A model's state is replaced, never changed; programs ask it in every frame. */
const networks = new WeakMap<ModelState, Network | undefined>();

export function network_of(model: ModelState) {
  if (!networks.has(model)) networks.set(model, read_network(model.net));
  return networks.get(model);
}

/** The probability of each class for one value per feature; nothing from a model without a network. */
export const predict = (model: ModelState, values: readonly number[]) =>
  network_of(model)?.forward(scale_row(values, model));
