import { expect, test } from 'vitest';
import { CameraMotionDetector, FRAME_HEIGHT, FRAME_WIDTH, type Region } from './motion_detector.ts';

type Brightness = (x: number, y: number) => number;

const around = (x: number, y: number, covers = () => true): Region => ({
  left: x - 20,
  top: y - 20,
  right: x + 20,
  bottom: y + 20,
  covers,
});

function measure(region: Region, ...frames: Brightness[]) {
  const detector = new CameraMotionDetector();
  for (const frame of frames) {
    const value = (_: unknown, index: number) => frame((index >> 2) % FRAME_WIDTH, Math.floor(index / 4 / FRAME_WIDTH));
    detector.add_frame(Uint8ClampedArray.from({ length: FRAME_WIDTH * FRAME_HEIGHT * 4 }, value));
  }
  return detector.measure(region);
}

const ball =
  (centre_x: number, centre_y: number): Brightness =>
  (x, y) =>
    255 * Math.exp(-((x - centre_x) ** 2 + (y - centre_y) ** 2) / 200);
const noisy =
  (seed: number): Brightness =>
  (x, y) =>
    128 + 4 * Math.sin(seed * (x * 12.9 + y * y * 78.2));

test.each([
  [2, 0, 0],
  [0, -2, 90],
  [-2, 2, -135],
])('a ball that moves by (%i, %i) has the direction %i°', (x, y, direction) => {
  const motion = measure(around(100, 100), ball(100, 100), ball(100 + x, 100 + y));
  expect(motion.amount).toBeGreaterThan(50);
  expect(Math.abs(motion.direction - direction)).toBeLessThan(20);
});

test.each<[string, Region, Brightness[]]>([
  ['the first frame', around(100, 100), [ball(100, 100)]],
  ['a still image', around(100, 100), [ball(100, 100), ball(100, 100)]],
  ['noise', around(100, 100), [noisy(1), noisy(2)]],
  ['motion elsewhere', around(250, 100), [ball(100, 100), ball(102, 100)]],
  ['motion behind transparent pixels', around(100, 100, () => false), [ball(100, 100), ball(102, 100)]],
  ['an actor outside the frame', around(-100, 100), [ball(0, 100), ball(2, 100)]],
])('%s is no motion', (_case, region, frames) => {
  expect(measure(region, ...frames).amount).toBe(0);
});
