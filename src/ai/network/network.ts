/** A small fully connected network that ends in a softmax: one probability per class. */

export type Activation = 'tanh' | 'sigmoid';

/** Where a layer's numbers are in the flat vector: its biases first, then its weights neuron by neuron. */
export type Layer = { inputs: number; size: number; biases_at: number; weights_at: number; end: number };

const activations = {
  tanh: { apply: Math.tanh, slope: (output: number) => 1 - output * output },
  sigmoid: { apply: (sum: number) => 1 / (1 + Math.exp(-sum)), slope: (output: number) => output * (1 - output) },
};

/** The loops below stay within their vectors. */
const at = (vector: ArrayLike<number>, index: number) => vector[index] as number;

function lay_out(sizes: readonly number[]): Layer[] {
  let end = 0;
  return sizes.slice(1).map((size, index) => {
    const inputs = at(sizes, index);
    const biases_at = end;
    end += size + size * inputs;
    return { inputs, size, biases_at, weights_at: biases_at + size, end };
  });
}

/** Mean 0, standard deviation 1. */
const random_normal = () => Math.sqrt(-2 * Math.log(1 - Math.random())) * Math.cos(2 * Math.PI * Math.random());

function softmax(sums: number[]) {
  const largest = Math.max(...sums);
  const powers = sums.map((sum) => Math.exp(sum - largest));
  const total = powers.reduce((sum, power) => sum + power);
  return powers.map((power) => power / total);
}

export class Network {
  /** Inputs, the neurons of each hidden layer, classes. */
  readonly sizes: readonly number[];
  readonly activation: Activation;
  readonly layers: readonly Layer[];
  /** All biases and weights in one vector. */
  readonly parameters: Float64Array;

  constructor(sizes: readonly number[], activation: Activation, parameters: ArrayLike<number> = []) {
    this.sizes = sizes;
    this.activation = activation;
    this.layers = lay_out(sizes);
    this.parameters = new Float64Array(this.layers.at(-1)?.end ?? 0);
    this.parameters.set(parameters);
  }

  /** Ready to be trained: tanh layers, no biases, and weights that keep the sums near 1. */
  static untrained(sizes: readonly number[]) {
    const network = new Network(sizes, 'tanh');
    for (const { inputs, weights_at, end } of network.layers) {
      for (let i = weights_at; i < end; i++) network.parameters[i] = random_normal() / Math.sqrt(inputs);
    }
    return network;
  }

  get input_size() {
    return at(this.sizes, 0);
  }

  get output_size() {
    return at(this.sizes, this.sizes.length - 1);
  }

  /** The same shape with each parameter replaced. */
  map(change: (parameter: number, index: number) => number) {
    return new Network(this.sizes, this.activation, this.parameters.map(change));
  }

  /** Per neuron of the layer, its weight for each input. */
  weights_of({ inputs, size, weights_at }: Layer): number[][] {
    return Array.from({ length: size }, (_, neuron) => [
      ...this.parameters.subarray(weights_at + neuron * inputs, weights_at + (neuron + 1) * inputs),
    ]);
  }

  /** The probability of each class. */
  forward(input: readonly number[]): readonly number[] {
    return this.layers.reduce((values, layer) => this.run_layer(layer, values), input);
  }

  /** Adds the gradient of the sample's cross-entropy to `gradient`, and gives that loss. */
  backward(input: readonly number[], class_index: number, gradient: Float64Array): number {
    const outputs = [input];
    for (const layer of this.layers) outputs.push(this.run_layer(layer, outputs.at(-1) ?? []));
    const probabilities = outputs.pop() ?? [];
    const { slope } = activations[this.activation];
    let errors = probabilities.map((probability, index) => probability - Number(index === class_index));
    for (const { inputs, size, biases_at, weights_at } of this.layers.toReversed()) {
      const values = outputs.pop() ?? [];
      const earlier = values.map(() => 0);
      for (let neuron = 0; neuron < size; neuron++) {
        const error = at(errors, neuron);
        gradient[biases_at + neuron] = at(gradient, biases_at + neuron) + error;
        for (let i = 0; i < inputs; i++) {
          const index = weights_at + neuron * inputs + i;
          gradient[index] = at(gradient, index) + error * at(values, i);
          earlier[i] = at(earlier, i) + error * at(this.parameters, index) * slope(at(values, i));
        }
      }
      errors = earlier;
    }
    return -Math.log(at(probabilities, class_index));
  }

  private run_layer({ inputs, size, biases_at, weights_at, end }: Layer, values: readonly number[]) {
    const { parameters } = this;
    const sums: number[] = [];
    for (let neuron = 0; neuron < size; neuron++) {
      let sum = at(parameters, biases_at + neuron);
      for (let i = 0; i < inputs; i++) sum += at(parameters, weights_at + neuron * inputs + i) * at(values, i);
      sums.push(sum);
    }
    return end === parameters.length ? softmax(sums) : sums.map(activations[this.activation].apply);
  }
}

/** The first of the most probable classes. */
export const most_probable = (probabilities: readonly number[]) =>
  Math.max(0, probabilities.indexOf(Math.max(...probabilities)));
