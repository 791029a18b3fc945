import { vi } from 'vitest';

const FRAME_MS = 1000 / 60;

/** In place of the page's frames, of which each passes when the test says so. */
export function stub_page_frames() {
  const frames = {
    next: undefined as FrameRequestCallback | undefined,
    time: 0,
    pass() {
      const { next } = frames;
      frames.next = undefined;
      frames.time += FRAME_MS;
      vi.advanceTimersByTime(FRAME_MS);
      next?.(frames.time);
    },
  };
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => {
    frames.next = callback;
    return 1;
  });
  vi.stubGlobal('cancelAnimationFrame', () => {
    frames.next = undefined;
  });
  return frames;
}
