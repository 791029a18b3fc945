import { expect, test } from 'vitest';
import { play } from './random_play.ts';

/** A seed always gives the same run. After a change to the exchange, try many others: SEED is the first of RUNS. */
const { SEED = 1, RUNS = process.env.SEED ? 1 : 5, STEPS = 1200 } = process.env;
const seeds = Array.from({ length: Number(RUNS) }, (_, index) => Number(SEED) + index);

test.each(seeds)(
  'three friends on a bad network end with the server’s document, and no edit is lost (SEED=%i)',
  async (seed) => expect(await play(seed, Number(STEPS))).toEqual([]),
);
