import { expect, test } from 'vitest';
import { decide, decision_map } from './decision_map.ts';
import { Network } from './network.ts';
import { read_network, to_network_json, to_network_text } from './network_json.ts';
import { get_data_boundary, scale_row } from './scaling.ts';
import { Trainer } from './trainer.ts';

const uneven = (network: Network) => network.map((_, index) => Math.sin(3 * index + 1));

test.each(['tanh', 'sigmoid'] as const)('the gradient through %s layers is the slope of the loss', (activation) => {
  const network = uneven(new Network([3, 4, 2, 3], activation));
  const input = [0.5, -1.2, 2];
  const gradient = new Float64Array(network.parameters.length);
  network.backward(input, 2, gradient);
  const loss_with = (index: number, step: number) =>
    -Math.log(network.map((value, i) => (i === index ? value + step : value)).forward(input)[2] ?? 0);
  for (const [index, slope] of gradient.entries()) {
    expect(slope).toBeCloseTo((loss_with(index, 1e-5) - loss_with(index, -1e-5)) / 2e-5, 7);
  }
});

test.each([
  [{ method: 'sgd', learning_rate: 0.1, momentum: 0 }, 0.1 * 0.5, 1 - 0.1 * 0.25],
  [{ method: 'adagrad' }, 0.01, 1 - 0.01],
] as const)('one batch of %o moves the biases, and lets the weights decay', (method, bias, weight) => {
  const network = new Network([1, 2], 'tanh', [0, 0, 1, 1]);
  new Trainer(network, { ...method, l2_decay: 0.5, batch_size: 2 }).train([{ input: [0], class_index: 0 }], 2);
  expect([...network.parameters]).toEqual([bias, -bias, weight, weight].map((value) => expect.closeTo(value, 6)));
});

test('a saved network answers as before, also with its weights keyed by index', () => {
  const network = uneven(new Network([2, 4, 2], 'sigmoid'));
  const keyed = JSON.stringify(to_network_json(network), (key, value) => (key === 'w' ? { ...value } : value));
  expect(to_network_json(network).layers.map(({ layer_type }) => layer_type)).toEqual([
    'input',
    'fc',
    'sigmoid',
    'fc',
    'softmax',
  ]);
  for (const saved of [to_network_json(network), keyed]) expect(read_network(saved)).toEqual(network);
});

test.each([
  undefined,
  'not JSON',
  { layers: [] },
  to_network_text(Network.untrained([2, 3, 2])).replace('"out_depth":2', '"out_depth":3'),
])('what is no network is not read as one: %#', (saved) => expect(read_network(saved)).toBeUndefined());

test('features are scaled from their widened range; one without a range is 0', () => {
  const bounds = get_data_boundary(
    [
      [0, 7],
      [10, 7],
    ],
    2,
  );
  expect(bounds).toEqual({ min: [-1, 7], max: [11, 7] });
  expect(scale_row([11, 7], bounds)).toEqual([5, 0]);
});

test('the decision map runs from the left and from the top, and names the most probable class', () => {
  const up_is_second = new Network([2, 2], 'tanh', [0, 0, 0, -1, 0, 1]);
  const [left = []] = decision_map(up_is_second);
  expect([left.length, left[0]?.class_index, left[49]?.class_index]).toEqual([50, 1, 0]);
  expect(decide([0.4, 0.35, 0.15, 0.1])).toEqual({ class_index: 0, density: expect.closeTo(0.15 / 0.75) });
});
