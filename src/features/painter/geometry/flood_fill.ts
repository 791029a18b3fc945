type Pixels = { data: Uint8ClampedArray; width: number; height: number };

/** Pixel indices from `start` up to, but without, `end`. */
export type PixelRun = [start: number, end: number];

/**
 * The region around a pixel whose red, green and blue each differ from it by at most `threshold`. Pixels that touch
 * only at a corner are not connected. Transparent pixels have no colour (a canvas reads them as black), so they end
 * the region: black lines would otherwise be connected through them.
 */
export function floodFill({ data, width, height }: Pixels, x: number, y: number, threshold: number): PixelRun[] {
  if (x < 0 || y < 0 || x >= width || y >= height) return [];
  const first = y * width + x;
  const [red = 0, green = 0, blue = 0] = data.subarray(first * 4);
  const visited = new Uint8Array(width * height);
  const matches = (at: number) =>
    visited[at] === 0 &&
    data[at * 4 + 3] !== 0 &&
    Math.abs((data[at * 4] ?? 0) - red) <= threshold &&
    Math.abs((data[at * 4 + 1] ?? 0) - green) <= threshold &&
    Math.abs((data[at * 4 + 2] ?? 0) - blue) <= threshold;

  const runs: PixelRun[] = [];
  const scan = (from: number, to: number) => {
    const rowStart = from - (from % width);
    for (let at = from; at < to; at++) {
      if (!matches(at)) continue;
      let start = at;
      while (start > rowStart && matches(start - 1)) start--;
      while (at < rowStart + width && matches(at)) at++;
      visited.fill(1, start, at);
      runs.push([start, at]);
    }
  };
  scan(first, first + 1);
  // The list grows while it is read.
  for (const [start, end] of runs) {
    if (start >= width) scan(start - width, end - width);
    if (start + width < visited.length) scan(start + width, end + width);
  }
  return runs;
}

export function clearRuns({ data }: Pixels, runs: PixelRun[]) {
  for (const [start, end] of runs) data.fill(0, start * 4, end * 4);
}
