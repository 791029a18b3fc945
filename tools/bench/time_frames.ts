declare global {
  interface Window {
    /** What the page's scripts took in each frame, in ms. */
    frame_times: number[];
  }
}

/** Adds up what all callbacks of a frame take: the program, the stage and its drawing. */
export function time_frames() {
  const request = window.requestAnimationFrame;
  let current = 0;
  window.frame_times = [];
  window.requestAnimationFrame = (callback) =>
    request((time) => {
      const begin = performance.now();
      callback(time);
      const spent = performance.now() - begin;
      if (time === current) window.frame_times.push((window.frame_times.pop() ?? 0) + spent);
      else window.frame_times.push(spent);
      current = time;
    });
}
