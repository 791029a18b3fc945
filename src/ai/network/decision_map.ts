import type { Network } from './network.ts';
import { RANGE_SCALED_DATA } from './scaling.ts';

/** Cells per side. */
export const MAP_SIZE = 50;

/** `density`: 0 where the classes are equally likely, 1 where the network is certain. */
type MapCell = { class_index: number; density: number };

const [LOW, HIGH] = RANGE_SCALED_DATA;
const coordinates = Array.from({ length: MAP_SIZE }, (_, index) => LOW + (index * (HIGH - LOW)) / MAP_SIZE);

/** The last class that is more likely than by chance wins. */
export function decide(probabilities: readonly number[]): MapCell {
  const chance = 1 / probabilities.length;
  const winner = probabilities.findLastIndex((probability) => probability > chance);
  return { class_index: Math.max(0, winner), density: ((probabilities[winner] ?? chance) - chance) / (1 - chance) };
}

/** What the network decides over the plane of its first two inputs: columns from the left, cells from the top. */
export const decision_map = (network: Network): MapCell[][] =>
  coordinates.map((x) => coordinates.map((y) => decide(network.forward([x, y]))).reverse());
