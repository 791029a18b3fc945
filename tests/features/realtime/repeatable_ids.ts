// Nothing here may import what makes ids.
import { random_numbers } from '#document/testing/random_numbers.ts';

let random = random_numbers(0);

/** From here on, new things get the ids that belong to this number. */
export function repeat_ids(seed: number) {
  random = random_numbers(seed);
}

export const new_id = () => Array.from({ length: 20 }, () => random(36).toString(36)).join('');
