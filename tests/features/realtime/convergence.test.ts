import { expect, test, vi } from 'vitest';
import { play } from './random_play.ts';

// Of two who change the same, an id may decide.
vi.mock('uuid', async (load_original) => ({
  ...(await load_original<object>()),
  v4: (await import('./repeatable_ids.ts')).new_id,
}));
vi.mock('../../../packages/plyk/src/utils/uid.ts', async () => ({
  gen_uid: (await import('./repeatable_ids.ts')).new_id,
}));

/** A seed always gives the same run. After a change to the exchange, try many others: SEED is the first of RUNS. */
const { SEED = 1, RUNS = process.env.SEED ? 1 : 5, STEPS = 1200, STORY } = process.env;
const seeds = Array.from({ length: Number(RUNS) }, (_, index) => Number(SEED) + index);
const steps = Array.from({ length: Number(STEPS) }, (_, step) => step);

test.each(seeds)(
  'three friends on a bad network end with the server’s document, and no edit is lost (SEED=%i)',
  async (seed) => expect(await play(seed, steps)).toEqual([]),
);

const faults_of = (seed: number, some: number[]) => play(seed, some).catch((error) => [String(error).slice(0, 300)]);

/** With STORY=1, tells the shortest story that goes wrong in the same way. */
test.runIf(STORY)('the shortest story of a run that fails', { timeout: 0 }, async () => {
  for (const seed of seeds) {
    const kind_of = (faults: string[]) => faults[0]?.replace(/\d+/g, '').slice(0, 16);
    const kind = kind_of(await faults_of(seed, steps));
    if (!kind) continue;
    let left = steps;
    for (let size = left.length >> 1, before = 0; size > 0; size = left.length < before ? size : size >> 1) {
      before = left.length;
      for (let start = 0; start < left.length; ) {
        const fewer = left.toSpliced(start, size);
        if (kind_of(await faults_of(seed, fewer)) === kind) left = fewer;
        else start += size;
      }
    }
    const story: string[] = [];
    const faults = await play(seed, left, (what) => story.push(what)).catch(String);
    console.log(`SEED=${seed}, steps ${left}\n${story.join('\n')}\n`, faults);
  }
});
