/*
 * Draws planets and craters from flat shapes whose details are clipped to a globe of radius 100.
 * ringed_planet wraps the result of planet between two half rings, and earth is a finished drawing
 * that scenes can reuse at several sizes.
 */
import { dim, INK, tint, WHITE } from '../../drawing/colours.ts';
import { within, without } from '../../drawing/shading.ts';
import { disc, fade, line, oval, shape, turn } from '../../drawing/shapes.ts';
import { glow } from './landscape.ts';

// Each lies around its origin, with a radius of 100.

export function planet(colour: string) {
  const globe = disc(0, 0, 100, colour);
  const belts = ['M-110 -52Q0 -28 110 -62v22Q0 -4 -110 -34Z', 'M-110 8Q0 34 110 -4v32Q0 62 -110 34Z'];
  // The shadow is an ink copy of the globe minus a slightly larger disc shifted up and left,
  // leaving a crescent about 23 thick at the lower right.
  return [
    globe,
    belts.map((d) => within(globe, shape(d, tint(colour)))),
    fade(0.16, without({ ...globe, fill: INK }, disc(-18, -20, 104, ''))),
  ];
}

/**
 * The far half of the ring must come before the planet and the near half after it, or the ring
 * would not seem to pass around.
 */
export const ringed_planet = (colour: string, rings: string) =>
  turn(-16, [
    line('M-170 0A170 40 0 0 1 170 0', dim(rings), 16),
    planet(colour),
    line('M-170 0A170 40 0 0 0 170 0', rings, 16),
  ]);

const GLOBE = disc(0, 0, 100, '#5FB0F2');
const LANDS = [
  'M-110 -50Q-50 -100 -16 -66Q-4 -40 -36 -26Q-50 -6 -20 6Q4 26 -24 76Q-48 60 -50 22Q-90 0 -110 -50Z',
  'M40 -100Q10 -60 40 -44Q14 -20 34 4Q60 4 58 50Q90 50 110 -20Z',
];
export const earth = [
  glow(0, 0, 150, '#8CC6F5', 0.08),
  GLOBE,
  LANDS.map((d) => within(GLOBE, shape(d, '#8FDB9A'))),
  line('M-64 44h44M8 -70h30M14 30h26', WHITE, 9),
];

/**
 * The hollow sits 1 higher than the rim, so the rim shows 8 wide in front and 6 behind.
 */
export const crater = (ground: string) => [oval(0, 0, 70, 20, tint(ground, 0.3)), oval(0, -1, 56, 13, dim(ground))];
