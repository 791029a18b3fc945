/** Makes `Math.random` give the same numbers in every run. */
export function seed_random(seed: number) {
  let state = seed;
  Math.random = () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}
