import { most_probable, type Network } from './network.ts';
import { RANGE_SCALED_DATA } from './scaling.ts';

/** Cells per side. */
export const MAP_SIZE = 50;

/** `density`: 0 where the classes are equally likely, 1 where the network is certain. */
type MapCell = { class_index: number; density: number };

const [LOW, HIGH] = RANGE_SCALED_DATA;
const coordinates = Array.from({ length: MAP_SIZE }, (_, index) => LOW + (index * (HIGH - LOW)) / MAP_SIZE);

/** The class that the model answers with, or the map would contradict it. */
export function decide(probabilities: readonly number[]): MapCell {
  const chance = 1 / probabilities.length;
  const class_index = most_probable(probabilities);
  return { class_index, density: ((probabilities[class_index] ?? chance) - chance) / (1 - chance) };
}

/** What the network decides over the plane of its first two inputs: columns from the left, cells from the top. */
export const decision_map = (network: Network): MapCell[][] =>
  coordinates.map((x) => coordinates.map((y) => decide(network.forward([x, y]))).reverse());
