import type { Work } from '../source/work.ts';
import type { Teacher } from './teacher.ts';

/** A project to begin with, and the video that builds on it. */
export type Lesson = {
  work: Work;
  /** Of the scripts. The editor plays a video at half its size, where blocks of the usual one are hard to read. */
  scale?: number;
  teach(teacher: Teacher): Promise<void>;
};

/** Where the first block of a lesson is dropped. */
export const FIRST_BLOCK = { x: 780, y: 170 };
