/*
 * Draws small parts around or above the origin, so that other artwork can place, scale and turn
 * them with `at`. Colours and the flame's phase come from the caller.
 */
import { ORANGE, RED, YELLOW } from '../drawing/colours.ts';
import { joined, solid } from '../drawing/shading.ts';
import { at, type Drawing, disc, noise, polar, rect, shape, sin, times } from '../drawing/shapes.ts';

/**
 * Six discs of uneven size, 60 degrees apart, overlap the middle one and make a lumpy edge.
 */
export const puff = (colour: string) =>
  solid(joined(disc(0, 0, 22, colour), ...times(6, (i) => disc(...polar(i * 60 + 12, 18), 12 + 4 * noise(i), ''))), 5);

export const cloud = (colour: string) =>
  solid(joined(rect(-86, -22, 172, 52, colour, 26), disc(-26, -24, 38, ''), disc(28, -18, 30, '')), 8);

export const drop = (colour: string) => shape('M0 16C-4 8 -9 1 -9 -5C-9 -17 9 -17 9 -5C9 1 4 8 0 16Z', colour);

/** Stands on the origin; its three tongues lick in turn. */
export function flame(phase: number): Drawing {
  const tongues = (fill: string, shift: number) => {
    // The tongues sway a third of a turn apart, so they do not peak together.
    const [left, middle, right] = [sin(phase + shift + 120), sin(phase + shift), sin(phase + shift + 240)];
    return shape(
      `M0 0C-44 0 -54 -40 ${-38 + 4 * left} ${-80 - 14 * left}Q-32 -64 -22 -60C-26 -90 ${-8 - 8 * middle} -102 ${14 * middle} ${-132 - 8 * right}` +
        `C${16 - 6 * middle} -104 26 -90 24 -68Q32 -72 ${37 + 4 * right} ${-88 - 14 * right}C56 -40 44 0 0 0Z`,
      fill,
    );
  };
  // The inner flames are smaller copies whose phase runs 50 and 100 degrees ahead, so the layers
  // do not move as one.
  return [tongues(RED, 0), at(0, -3, tongues(ORANGE, 50), 0.76), at(0, -6, tongues(YELLOW, 100), 0.46)];
}
