import { readFileSync } from 'node:fs';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Short files that open every sample, let friends edit together, or lose answers of the cloud. */
const SLOW = /samples\.browser\.test|\/(realtime|lost_answers)\//;

const has_page = (file: TestSpecification) => readFileSync(file.moduleId, 'utf8').startsWith('// @vitest-environment');

/**
 * Until a run has left its times, the largest files count as the slowest and come first. One that is slow for its size
 * would be the last that everything waits for. Files with a page follow each other, as they can share a worker.
 */
export class SlowFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const sorted = await super.sort(files);
    const slow = sorted.filter(({ moduleId }) => SLOW.test(moduleId));
    const rest = sorted.filter((file) => !slow.includes(file));
    return [...slow, ...rest.filter(has_page), ...rest.filter((file) => !has_page(file))];
  }
}
