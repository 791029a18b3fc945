import { vi } from 'vitest';

/** Stands in for `audio_output.ts` and `resources.ts` in Node: every instrument is there, and tests set the clock. */
export const context = { currentTime: 0 };
export const get_output = () => ({ context });
export const activate_audio_context = () => {};

const cache = { init() {}, get: () => [] };

export { cache as backing_tracks, cache as instruments };

class GainNode {
  context = context;
  gain = { setTargetAtTime() {} };
  connect() {}
}
vi.stubGlobal('GainNode', GainNode);
