import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Short, but it opens every sample. */
const SLOW = 'samples.browser.test.ts';

/**
 * Until a run has left its times, the largest files count as the slowest and come first. One that is slow for its size
 * would be the last that everything waits for.
 */
export class SlowFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const sorted = await super.sort(files);
    const slow = sorted.filter(({ moduleId }) => moduleId.endsWith(SLOW));
    return [...slow, ...sorted.filter((file) => !slow.includes(file))];
  }
}
