/*
 * Draws trees, flowers, fungi and sea plants that grow upwards from y = 0, so a caller places each
 * by the point where it meets the ground. Most single plants are layered from back to front, with
 * trunks or stems hidden under leaves or caps. tufts and flowers instead spread many small plants
 * over the whole width, and canopy flips the humps of the landscape to hang leaves from above.
 */
import { dim, shade, tint, WHITE } from '../../drawing/colours.ts';
import { joined } from '../../drawing/shading.ts';
import {
  around,
  at,
  both_sides,
  cycle,
  disc,
  line,
  oval,
  rect,
  shape,
  soft,
  stretch,
  times,
  turn,
} from '../../drawing/shapes.ts';
import { humps } from './landscape.ts';
import { block, place, scatter } from './layout.ts';

// Every plant stands on its origin.

export const BARK = '#B5835E';

/**
 * The discs are joined before shading so that the crown gets one shade along its outline instead
 * of one per disc. The crown reaches down to -76 and so hides the top of the trunk at -110.
 */
export const tree = (leaves: string, trunk = BARK) => [
  shape('M-17 0Q-8 -50 -10 -110H10Q8 -50 17 0Z', trunk),
  block(joined(disc(0, -178, 58, leaves), disc(-48, -128, 46, ''), disc(48, -130, 48, ''), disc(0, -118, 42, '')), 14),
  place(line('M-9 0q9 9 18 0', tint(leaves, 0.3), 4), [-18, -190], [36, -146], [-46, -132]),
];

export const pine = (needles: string, snow?: string) => [
  rect(-9, -40, 18, 40, shade(needles)),
  times(3, (i) => {
    // The feet lie at -34, -84 and -134 with half widths 66, 51 and 36. Each tip is 92 above its
    // foot, so the lowest tier reaches -126 and the next one overlaps it by 42.
    const [foot, half] = [-34 - i * 50, 66 - i * 15];
    const tier = shape(
      `M${-half} ${foot}L0 ${foot - 92}L${half} ${foot}Q0 ${foot + 14} ${-half} ${foot}Z`,
      i % 2 ? tint(needles, 0.08) : needles,
    );
    // The snow follows the same curve as the foot of the tier, so both paths have to change
    // together.
    return [soft(tier, 4), snow && line(`M${-half} ${foot}Q0 ${foot + 14} ${half} ${foot}`, snow, 10)];
  }),
];

/**
 * The crown has its own origin at the top of the trunk, so mirroring the three leaves there gives
 * six that spread evenly from that point.
 */
export const palm = (leaves = '#55B985') => [
  shape('M-16 0Q-10 -150 34 -270L50 -264Q14 -150 18 0Z', '#C9996B'),
  at(42, -270, [
    [-34, 6, 46].map((angle, i) =>
      both_sides(turn(-angle, shape('M0 0Q70 -62 138 22Q66 -6 0 0Z', i % 2 ? leaves : dim(leaves)))),
    ),
    place(disc(0, 0, 12, '#96664A'), [-10, 12], [12, 14]),
  ]),
];

export const bush = (leaves: string) =>
  block(shape('M-66 0C-88 -32 -56 -56 -36 -44C-30 -84 28 -86 36 -48C62 -60 88 -30 66 0Z', leaves), 9);

/** A fan of long leaves. */
export const fern = (leaves: string) =>
  [-64, 64, -34, 34, 0].map((angle, i) =>
    turn(angle, [
      shape('M0 0Q-38 -80 0 -150Q38 -80 0 0Z', i < 2 || i > 3 ? leaves : tint(leaves, 0.12)),
      line('M0 -10V-116', tint(leaves, 0.3), 3),
    ]),
  );

export const flower = (petals: string) => [
  line('M0 0V-28', '#6DB872', 4),
  at(0, -34, [around(5, () => disc(0, -9, 7, petals)), disc(0, 0, 5.5, '#FFD463')]),
];

export const tufts = (top: number, colour: string) =>
  scatter(13, top, 884, () => line('M-10 -10L-3 0M0 -16V0M10 -10L3 0', colour, 4));

/**
 * Colours go by index from left to right, so the fourth flower is white again.
 */
export const flowers = (top: number, count = 12) =>
  scatter(count, top, 890, (i) => flower(cycle([WHITE, '#FFA9C4', '#C9B2F5'], i)));

/**
 * The dark oval is the underside: it reaches down to -101, while the middle of the cap ends at
 * about -114, which leaves a strip in view.
 */
export const mushroom = (cap: string, stem = '#FBEBD7') => [
  shape('M-26 0Q-14 -60 -18 -120H18Q14 -60 26 0Z', stem),
  oval(0, -116, 78, 15, dim(stem)),
  block(shape('M-92 -122C-84 -216 84 -216 92 -122Q0 -106 -92 -122Z', cap)),
  place(oval(0, 0, 13, 10, tint(cap, 0.7)), [-46, -148], [2, -170, 1.1], [48, -144, 0.9], [-4, -136, 0.6]),
];

const CACTUS = '#6DB88A';
export const cactus = () => [
  line('M0 -16V-140M0 -56Q-44 -52 -44 -104M0 -78Q42 -74 42 -122', CACTUS, 27),
  line('M0 -20V-140', tint(CACTUS, 0.25), 4),
];

/**
 * The tall middle strand comes last and so stands in front of the two smaller, leaning ones.
 */
export const seaweed = (colour: string) =>
  place(
    shape('M-8 0C-36 -50 14 -80 -12 -130C-22 -156 -8 -180 6 -200C2 -160 30 -140 20 -104C8 -64 2 -50 12 0Z', colour),
    [-22, 0, 0.7, -14],
    [22, 0, 0.8, 12],
    [0, 0],
  );

/**
 * One path holds all branches, so they share a colour and width and meet without seams. The twigs
 * start on the curves of the side branches and must move with them.
 */
export const coral = (colour: string) =>
  line(
    'M0 0V-110M0 -26Q-52 -34 -52 -90M-46 -54Q-78 -52 -80 -72M0 -44Q46 -48 48 -108M44 -72Q72 -70 76 -90M0 -78Q-22 -88 -24 -120',
    colour,
    17,
  );

/** Reaches beyond the top edge. */
export const tall_trunk = (colour: string) => [
  shape('M-62 0Q-34 -20 -32 -90L-26 -1100H26L32 -90Q34 -20 62 0Z', colour),
  shape('M24 0Q12 -40 12 -1100H26L32 -90Q34 -20 62 0Z', dim(colour)),
  line('M-10 -160v-70M-4 -330v-50', dim(colour), 4),
];

/** Leaves along the top edge. */
export const canopy = (colour: string, depth: number, count = 12) =>
  at(0, depth * 2, stretch(1, -1, humps(depth, colour, count)));
