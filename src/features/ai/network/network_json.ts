/** The form in which projects hold a network. */
import * as z from 'zod';
import { Network } from './network.ts';

const volume = (w: number[]) => ({ sx: 1, sy: 1, depth: w.length, w });
const layer_record = (layer_type: string, out_depth: number) => ({ out_depth, out_sx: 1, out_sy: 1, layer_type });

export function to_network_json(network: Network) {
  const layers = network.layers.flatMap((layer, index) => [
    {
      ...layer_record('fc', layer.size),
      num_inputs: layer.inputs,
      l1_decay_mul: 0,
      l2_decay_mul: 1,
      filters: network.weights_of(layer).map(volume),
      biases: volume([...network.parameters.subarray(layer.biases_at, layer.weights_at)]),
    },
    index < network.layers.length - 1
      ? layer_record(network.activation, layer.size)
      : { ...layer_record('softmax', layer.size), num_inputs: layer.size },
  ]);
  return { layers: [layer_record('input', network.input_size), ...layers] };
}

export const to_network_text = (network: Network) => JSON.stringify(to_network_json(network));

/** A volume holds its numbers in a list, or in an object by index. */
const numbers = z
  .object({ w: z.union([z.array(z.number()), z.record(z.string(), z.number())]) })
  .transform(({ w }) => Object.values(w));
const dense_layer = z.object({ filters: z.array(numbers), biases: numbers });
const network_json = z.object({ layers: z.array(z.looseObject({ layer_type: z.string(), out_depth: z.number() })) });

/** From the saved form or its JSON text. Gives nothing for what is no network. */
export function read_network(saved: unknown): Network | undefined {
  try {
    const { layers } = network_json.parse(typeof saved === 'string' ? JSON.parse(saved) : saved);
    const dense = layers.filter(({ layer_type }) => layer_type === 'fc').map((layer) => dense_layer.parse(layer));
    const sizes = [layers[0]?.out_depth ?? 0, ...dense.map(({ filters }) => filters.length)];
    const fit = dense.every(
      ({ filters, biases }, index) =>
        biases.length > 0 && biases.length === filters.length && filters.every(({ length }) => length === sizes[index]),
    );
    if (dense.length === 0 || !fit) return undefined;
    const activation = layers.some(({ layer_type }) => layer_type === 'sigmoid') ? 'sigmoid' : 'tanh';
    const parameters = dense.flatMap(({ filters, biases }) => [...biases, ...filters.flat()]);
    return new Network(sizes, activation, parameters);
  } catch {
    return undefined;
  }
}
