import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Short files that open every sample, or try every moment at which a line may break. */
const SLOW = /samples\.browser\.test|\/(every_cut|lost_answers)\//;

/**
 * Until a run has left its times, the largest files count as the slowest and come first. One that is slow for its size
 * would be the last that everything waits for.
 */
export class SlowFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const sorted = await super.sort(files);
    const slow = sorted.filter(({ moduleId }) => SLOW.test(moduleId));
    return [...slow, ...sorted.filter((file) => !slow.includes(file))];
  }
}
