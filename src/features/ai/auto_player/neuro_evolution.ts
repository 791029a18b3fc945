import type { Network } from '../network/network.ts';

type Genome = { network: Network; score: number };
export type BestGeneration = [generation: number, score: number];

/** The best networks of the generation before the last get another chance. */
const CARRIED_OVER = 2;

/** Shares of the population. */
const ELITES = 0.2;
const MUTANTS = 0.1;
const RANDOM = { early: 0.7, least: 0.1 };

const MUTATION_RANGE = 0.5;

const random_in_range = (range: number) => (2 * Math.random() - 1) * range;

export const randomized = (network: Network) => network.map(() => random_in_range(1));

/** Moves each weight with some chance. */
const mutated = (network: Network, chance: number, range = MUTATION_RANGE) =>
  network.map((weight) => (Math.random() <= chance ? weight + random_in_range(range) : weight));

const child_of = (first: Network, second: Network) =>
  mutated(
    first.map((weight, index) => (Math.random() <= 0.5 ? (second.parameters[index] ?? weight) : weight)),
    0.1,
  );

/** Every pair of the best two, then of the best three, and so on, over and over. The weakest has no children. */
function* parents(ranked: Network[]): Generator<[Network, Network]> {
  const strong = ranked.slice(0, Math.max(1, ranked.length - 1));
  while (true) {
    for (const [index, second] of strong.entries())
      for (const first of strong.slice(0, index + 1)) yield [first, second];
  }
}

/** Breeds each generation of networks from the scores of the one before. */
export class NeuroEvolution {
  /** Of the generation that plays now. */
  generation_num: number;
  best_generation: BestGeneration;
  networks: Network[];
  private carried: Network[] = [];

  /** The first generation is the given network among random ones. */
  constructor(first: Network, population: number, generation_num = 1, best: BestGeneration = [0, -Infinity]) {
    this.networks = Array.from({ length: population }, (_, index) => (index === 0 ? first : randomized(first)));
    this.generation_num = generation_num;
    this.best_generation = best;
  }

  /** Ends the generation and breeds the next. Gives its best score. */
  next_generation(genomes: Genome[]): number {
    const sorted = genomes.toSorted((a, b) => b.score - a.score);
    const [best] = sorted;
    if (!best) throw new Error('A generation needs somebody who plays.');
    if (best.score >= this.best_generation[1]) this.best_generation = [this.generation_num, best.score];
    this.generation_num++;
    const ranked = sorted.map(({ network }) => network);
    this.networks = this.breed(best.network, ranked);
    this.carried = ranked.slice(0, CARRIED_OVER);
    return best.score;
  }

  private breed(best: Network, ranked: Network[]) {
    const { generation_num: generation } = this;
    const population = this.networks.length;
    const share = (part: number, make: () => Network) => Array.from({ length: Math.ceil(part * population) }, make);
    const takes_leaps = generation >= 10 && generation % 5 === 0;
    const random_share = Math.max(RANDOM.least, RANDOM.early * Math.min(1, 5 / generation));
    const next = [
      ...this.carried,
      ...ranked.slice(0, Math.ceil(ELITES * population)),
      ...share(MUTANTS, () => mutated(best, 0.5)),
      ...share(takes_leaps ? MUTANTS : 0, () => mutated(best, 1, 1)),
      ...share(random_share, () => randomized(best)),
    ].slice(0, population);
    for (const [first, second] of parents(ranked)) {
      if (next.length === population) break;
      next.push(child_of(first, second));
    }
    return next;
  }
}
