/** Numbers from 0 up to, not including, 1. A seed gives the same ones in every run. */
export function create_random(seed: string | number | undefined): () => number {
  if (seed === undefined) return Math.random;
  let state = 0;
  for (const character of String(seed)) state = (Math.imul(state, 31) + character.charCodeAt(0)) | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
