/** Where the diagram draws the hidden neurons and their connections, and how strongly. */
import type { Network } from '../network/network.ts';

export const DRAWING = { width: 415, height: 302 };
export const NEURON = 38;
const AREA = { left: 70, width: 275 };
const NEURON_DISTANCE = 66;
/** The heights at which the input comes in and the output leaves. */
const INPUT_Y = 84;
const OUTPUT_Y = 52;

/** The left edge of a layer's neurons. */
export const layer_x = (layer: number, count: number) =>
  AREA.left + (AREA.width - NEURON) * (count === 1 ? 0.5 : layer / (count - 1));

export const neuron_y = (neuron: number) => NEURON_DISTANCE * neuron + NEURON / 2;

const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

/**
 * Per gap between two columns, `[from][to]`: the weight from 0 for the lowest to 1 for the highest. All inputs count
 * as one, and so do all outputs.
 */
export function connection_strengths(network: Network): number[][][] {
  const tables = network.layers.map((layer, index) => {
    const weights = network.weights_of(layer);
    if (index === 0) return [weights.map(mean)];
    const by_source = Array.from({ length: layer.inputs }, (_, from) => weights.map((own) => own[from] ?? 0));
    return index === network.layers.length - 1 ? by_source.map((row) => [mean(row)]) : by_source;
  });
  const all = tables.flat(2);
  const [low, high] = [Math.min(...all), Math.max(...all)];
  return tables.map((rows) =>
    rows.map((row) => row.map((weight) => (high > low ? (weight - low) / (high - low) : 0.5))),
  );
}

type Connection = { key: string; path: string; opacity: number; is_input: boolean };

export function connections_of(hidden_layers: number[], strengths: number[][][] = []): Connection[] {
  const columns = [
    { left: 0, right: 0, heights: [INPUT_Y] },
    ...hidden_layers.map((size, layer) => {
      const left = layer_x(layer, hidden_layers.length);
      return { left, right: left + NEURON, heights: Array.from({ length: size }, (_, neuron) => neuron_y(neuron)) };
    }),
    { left: DRAWING.width, right: DRAWING.width, heights: [OUTPUT_Y] },
  ];
  return columns.slice(1).flatMap(({ left: x2, heights }, gap) => {
    const { right: x1 = 0, heights: sources = [] } = columns[gap] ?? {};
    const is_outer = gap === 0 || gap === hidden_layers.length;
    const bend = is_outer ? 0.75 * (x2 - x1) : 0.35 * (x2 - x1 + NEURON);
    return sources.flatMap((y1, from) =>
      heights.map((y2, to) => ({
        key: `${gap} ${from} ${to}`,
        path: `M${x1} ${y1}C${x1 + bend} ${y1} ${x2 - bend} ${y2} ${x2} ${y2}`,
        opacity: 0.2 + 0.8 * (strengths[gap]?.[from]?.[to] ?? 0.5),
        is_input: gap === 0,
      })),
    );
  });
}
