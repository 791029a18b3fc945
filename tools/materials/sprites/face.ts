import { INK, WHITE } from '../drawing/colours.ts';
import { at, type Drawing, disc, line, oval, shape } from '../drawing/shapes.ts';

/** Velmora's eye: dark and tall, with one light that looks ahead. */
export const eye = (x: number, y: number, size = 1) =>
  at(x, y, [oval(0, 0, 8.5, 11, INK), disc(1.6, -4.4, 3, WHITE)], size);

export const eyes = (x: number, y: number, gap = 19, size = 1) => [eye(x - gap, y, size), eye(x + gap, y, size)];

export const smile = (x: number, y: number, size = 1) => at(x, y, line('M-7 -1Q0 6 7 -2', INK, 3), size);

export const laugh = (x: number, y: number, size = 1) =>
  at(
    x,
    y,
    [shape('M-9 -3Q0 -1 9 -3Q9 11 0 11Q-9 11 -9 -3Z', INK), shape('M-5 7.5Q0 2.5 5 7.5Q0 12 -5 7.5Z', '#FF7F6B')],
    size,
  );

/** Eyes low and wide apart, slid to the right: a head is never turned. */
export const face = (mouth: (x: number, y: number) => Drawing = smile) => [eyes(9, 7), mouth(10, 23)];

/** The nose and lips of a cat, a dog or a bear. */
export const muzzle = (x: number, y: number, nose = INK) =>
  at(x, y, [line('M-9 7Q-4 13 0 5Q4 13 9 7', INK, 2.6), shape('M-6 -2Q0 -5 6 -2Q6 3 0 5.5Q-6 3 -6 -2Z', nose)]);
