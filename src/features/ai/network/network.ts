/** A small fully connected network that ends in a softmax: one probability per class. */

type Activation = 'tanh' | 'sigmoid';

/** Where a layer's numbers are in the flat vector: its biases first, then its weights neuron by neuron. */
type Layer = { inputs: number; size: number; biases_at: number; weights_at: number; end: number };

const activations = {
  tanh: { apply: Math.tanh, slope: (output: number) => 1 - output * output },
  sigmoid: { apply: (sum: number) => 1 / (1 + Math.exp(-sum)), slope: (output: number) => output * (1 - output) },
};

/** The loops below stay within their vectors. */
const at = (vector: Float64Array, index: number) => vector[index] as number;

function lay_out(sizes: readonly number[]): Layer[] {
  let end = 0;
  return sizes.slice(1).map((size, index) => {
    const inputs = sizes[index] ?? 0;
    const biases_at = end;
    end += size + size * inputs;
    return { inputs, size, biases_at, weights_at: biases_at + size, end };
  });
}

/** Mean 0, standard deviation 1. */
const random_normal = () => Math.sqrt(-2 * Math.log(1 - Math.random())) * Math.cos(2 * Math.PI * Math.random());

function softmax_in_place(sums: Float64Array) {
  let [largest, total] = [-Infinity, 0];
  for (let i = 0; i < sums.length; i++) largest = Math.max(largest, at(sums, i));
  for (let i = 0; i < sums.length; i++) {
    sums[i] = Math.exp(at(sums, i) - largest);
    total += at(sums, i);
  }
  for (let i = 0; i < sums.length; i++) sums[i] = at(sums, i) / total;
}

export class Network {
  /** Inputs, the neurons of each hidden layer, classes. */
  readonly sizes: readonly number[];
  readonly activation: Activation;
  readonly layers: readonly Layer[];
  /** All biases and weights in one vector. */
  readonly parameters: Float64Array;
  /** Per entry of `sizes`, the values of the last pass and their errors. Kept, as a training makes millions of passes. */
  private readonly values: Float64Array[];
  private readonly errors: Float64Array[];

  constructor(sizes: readonly number[], activation: Activation, parameters: ArrayLike<number> = []) {
    this.sizes = sizes;
    this.activation = activation;
    this.layers = lay_out(sizes);
    this.parameters = new Float64Array(this.layers.at(-1)?.end ?? 0);
    this.parameters.set(parameters);
    this.values = sizes.map((size) => new Float64Array(size));
    this.errors = sizes.map((size) => new Float64Array(size));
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
    return this.sizes[0] ?? 0;
  }

  get output_size() {
    return this.sizes.at(-1) ?? 0;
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
  forward(input: readonly number[]): number[] {
    return Array.from(this.pass(input));
  }

  /** Adds the gradient of the sample's cross-entropy to `gradient`, and gives that loss. */
  backward(input: readonly number[], class_index: number, gradient: Float64Array): number {
    const { layers, parameters } = this;
    const { slope } = activations[this.activation];
    const probabilities = this.pass(input);
    let errors = this.errors[layers.length] as Float64Array;
    for (let i = 0; i < errors.length; i++) errors[i] = at(probabilities, i) - (i === class_index ? 1 : 0);
    for (let depth = layers.length - 1; depth >= 0; depth--) {
      const { inputs, size, biases_at, weights_at } = layers[depth] as Layer;
      const values = this.values[depth] as Float64Array;
      const earlier = this.errors[depth] as Float64Array;
      for (let neuron = 0; neuron < size; neuron++) {
        gradient[biases_at + neuron] = at(gradient, biases_at + neuron) + at(errors, neuron);
      }
      for (let i = 0; i < inputs; i++) {
        let error = 0;
        for (let neuron = 0; neuron < size; neuron++) {
          const index = weights_at + neuron * inputs + i;
          gradient[index] = at(gradient, index) + at(errors, neuron) * at(values, i);
          error += at(errors, neuron) * at(parameters, index);
        }
        earlier[i] = error * slope(at(values, i));
      }
      errors = earlier;
    }
    return -Math.log(at(probabilities, class_index));
  }

  private pass(input: readonly number[]): Float64Array {
    const { layers, parameters } = this;
    const { apply } = activations[this.activation];
    let values = this.values[0] as Float64Array;
    for (let i = 0; i < values.length; i++) values[i] = input[i] ?? 0;
    for (let depth = 0; depth < layers.length; depth++) {
      const { inputs, size, biases_at, weights_at } = layers[depth] as Layer;
      const outputs = this.values[depth + 1] as Float64Array;
      for (let neuron = 0; neuron < size; neuron++) {
        let sum = at(parameters, biases_at + neuron);
        for (let i = 0; i < inputs; i++) sum += at(parameters, weights_at + neuron * inputs + i) * at(values, i);
        outputs[neuron] = depth < layers.length - 1 ? apply(sum) : sum;
      }
      values = outputs;
    }
    softmax_in_place(values);
    return values;
  }
}

/** The first of the most probable classes. */
export const most_probable = (probabilities: readonly number[]) =>
  Math.max(0, probabilities.indexOf(Math.max(...probabilities)));
