/*
 * Supplies walls, floors, furniture and fittings for indoor scenes. Surfaces are drawn in picture
 * coordinates and meet at one floor line, whereas furniture and wall pieces are drawn around an
 * origin for the scene to place. Optional parts, such as a pattern or a curtain, simply drop out
 * when they are not given. Irregular details like book heights and brick tones come from noise
 * with a seed or a grid position as input, so that neighbours differ.
 */
import { dim, INK, mix, SLATE, shade, tint, WHITE } from '../../drawing/colours.ts';
import { emoji } from '../../drawing/emoji.ts';
import {
  around,
  at,
  both_sides,
  cycle,
  type Drawing,
  disc,
  fade,
  line,
  noise,
  oval,
  type Point,
  rect,
  shape,
  soft,
  star,
  through,
  times,
} from '../../drawing/shapes.ts';
import { LAMPLIGHT } from './buildings.ts';
import { cloud, glow } from './landscape.ts';
import { band, block, grid, LEFT, PASTELS, place, prop, row, WIDTH } from './layout.ts';
import { BARK, fern } from './plants.ts';

// Furniture stands on its origin; what hangs on the wall has its middle there.

export const WOOD = '#DDAE7E';
/**
 * The y where wall meets floor. Scenes place furniture by fixed numbers slightly below it, and the
 * masonry's 9 rows of 70 add up to exactly 630, so neither follows if this changes.
 */
export const FLOOR = 630;

/**
 * The pattern goes between wall and floor, so whatever falls below the floor line is covered. The
 * skirting and its faint shadow come last, to hide the join.
 */
export const room = (wall: string, floor: Drawing, pattern?: Drawing) => [
  band(0, 900, wall),
  pattern,
  floor,
  band(FLOOR - 22, FLOOR, tint(wall, 0.6)),
  fade(0.08, band(FLOOR, FLOOR + 10, INK)),
];

export const planks = (colour: string, top = FLOOR) => [
  band(top, 900, colour),
  times(5, (level) => {
    // Five boards share the depth, 54 each at the usual floor line. The joints are 400 apart and
    // shift by 150 per board, wrapping at 400: offsets 60, 210, 360, 110 and 260, so joints in
    // neighbouring boards do not line up.
    const y = top + (level * (900 - top)) / 5;
    const joints = times(4, (i) => `M${LEFT + i * 400 + ((level * 150 + 60) % 400)} ${y}v${(900 - top) / 5}`);
    return line(`M${LEFT} ${y}h${WIDTH}${joints.join('')}`, mix(colour, dim(colour), 0.7), 2.5);
  }),
];

/** Tiles that run towards the viewer. */
export const chequered = (colour: string, other = tint(colour, 0.35)) => [
  band(FLOOR, 900, colour),
  grid(16, 4, (column, level) => {
    const corner = (dx: number, dy: number): Point => {
      // Depth goes from 0 at the wall to 1 at y 900, and the power makes near rows taller: the row
      // edges fall at about 630, 675, 740, 816 and 900. Tiles widen from 100 to 170. Both x and y
      // are linear in depth, so the sides of the tiles form straight lines through all rows.
      const depth = ((level + dy) / 4) ** 1.3;
      return [(column + dx - 8) * 100 * (1 + depth * 0.7), FLOOR + depth * (900 - FLOOR)];
    };
    // Just every other tile is drawn; the band beneath shows through as the rest.
    return (
      (column + level) % 2 === 0 &&
      shape(`${through([corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)])}Z`, other)
    );
  }),
];

export const stripes = (colour: string) => row(16, (x) => rect(x - 22, 0, 44, FLOOR, colour));

/**
 * The number of horizontal lines is rounded down, so the last may end above bottom: from 340 to
 * 630 in steps of 50 there are six, the last at 590. A step that divides WIDTH evenly puts an
 * upright line on both edges.
 */
export const squares = (top: number, bottom: number, step: number, colour: string, width = 2.5) =>
  line(
    [
      ...times(WIDTH / step + 1, (i) => `M${LEFT + i * step} ${top}V${bottom}`),
      ...times(Math.floor((bottom - top) / step) + 1, (i) => `M${LEFT} ${top + i * step}h${WIDTH}`),
    ].join(''),
    colour,
    width,
  );

/**
 * Each 160 by 70 cell holds a 152 by 62 brick, and the background shows through as mortar. Odd
 * rows shift left by 80, and the eleventh column fills the gap this leaves on the right. Because
 * of column % 10 it has the same tone as the first.
 */
export const masonry = (colour: string) =>
  grid(11, 9, (column, level) =>
    rect(
      LEFT + column * 160 - (level % 2) * 80 + 4,
      level * 70 + 4,
      152,
      62,
      mix(colour, dim(colour), noise(column % 10, level)),
      10,
    ),
  );

export const day_view = [
  rect(-100, -100, 200, 200, '#BDE6FA'),
  at(-24, -48, cloud(), 0.6),
  shape('M-100 60Q-50 20 0 58Q50 30 100 50V100H-100Z', '#A5DBA0'),
];

/**
 * The view is not clipped, so it has to stay within 100 of the middle. The bars are painted over
 * it, and the curtains over the sill.
 */
export const window_on = (view: Drawing, curtain?: string) => [
  rect(-112, -112, 224, 224, WHITE, 10),
  view,
  line('M0 -100V100M-100 0H100', WHITE, 8),
  rect(-126, 104, 252, 16, '#F3EEF8', 6),
  curtain && [
    both_sides(shape('M66 -128H142V140H108Q116 60 112 36Q70 -30 66 -128Z', curtain)),
    line('M-150 -130H150', BARK, 9),
  ],
];

export const framed = (name: string, mount = '#FFF8EE') => [
  rect(-58, -58, 116, 116, WOOD, 8),
  rect(-48, -48, 96, 96, mount, 3),
  at(0, 0, emoji(name), 2.1),
];

export const wall_clock = (rim: string) => [
  disc(0, 0, 44, rim),
  disc(0, 0, 35, WHITE),
  around(12, () => disc(0, -28, 1.8, rim)),
  line('M0 -21V0L14 8', SLATE, 4),
];

/**
 * The origin is the top of the board, where the things stand. Three things sit at -68, 0 and 68 on
 * a board 232 wide.
 */
export const shelf = (...things: string[]) => [
  things.map((name, i) => prop(name, (i - (things.length - 1) / 2) * 68, 0, 58)),
  block(rect(-things.length * 36 - 8, 0, things.length * 72 + 16, 14, WOOD, 5), 5),
];

export const books = (count: number, seed: number) =>
  times(count, (i) => {
    // Books are 23 apart and 21 wide, so a narrow gap separates them, and the row is centred on
    // the origin.
    const [x, height] = [(i - count / 2) * 23, 48 + 22 * noise(i, seed)];
    const colour = cycle(PASTELS, Math.floor(noise(i, seed + 9) * 5));
    // A low noise value leaves the slot empty, so the row has occasional gaps. The separate seed
    // offsets keep gap, colour and height from following one another.
    return (
      noise(i, seed + 3) > 0.12 && [
        rect(x, -height, 21, height, colour, 2),
        rect(x + 4, 10 - height, 13, 5, tint(colour, 0.6)),
      ]
    );
  });

/**
 * Nine books take up 205 of the 216 available, and with noise up to 1 they reach 70 of the 80 in
 * height. More books per level would run into the sides.
 */
export const bookcase = (levels: number, seed: number, wood = WOOD) => [
  rect(-122, -levels * 92 - 18, 244, levels * 92 + 18, wood, 8),
  times(levels, (level) => at(0, -level * 92 - 16, [rect(-108, -80, 216, 80, shade(wood)), books(9, seed + level)])),
];

/**
 * The top surface is 8 above the given height, so things on a standard table stand at -118.
 */
export const table = (half: number, colour = WOOD, height = 110) => [
  both_sides(rect(half - 32, -height, 16, height, dim(colour), 4)),
  block(rect(-half, -height - 8, 2 * half, 22, colour, 8), 6),
];

export const cupboards = (count: number, colour: string, height = 140) =>
  times(count, (i) => {
    // Units are 110 apart, but their backs are 110.5 wide to hide the seam. Knobs alternate so
    // that doors pair up: with two units they sit at -20 and 20.
    const x = (i - count / 2) * 110;
    return [
      rect(x, -height, 110.5, height, dim(colour)),
      rect(x + 5, 6 - height, 100, height - 14, colour, 6),
      disc(x + (i % 2 ? 20 : 90), -height / 2, 5, WHITE),
    ];
  });

export const door = (colour: string) => [
  rect(-84, -340, 168, 340, WHITE, 6),
  rect(-72, -328, 144, 328, colour),
  place(rect(-48, 0, 96, 112, dim(colour), 6), [0, -302], [0, -142]),
  disc(54, -166, 8, LAMPLIGHT),
];

const POT = '#F2A283';
export const pot_plant = () => [
  at(0, -58, fern('#63BE8E'), 0.8),
  shape('M-34 -56H34L25 0H-25Z', POT),
  rect(-40, -68, 80, 18, dim(POT), 5),
];

/** Hangs from the top edge. */
export const pendant = (colour: string) => [
  line('M0 0V90', dim(colour), 4),
  disc(0, 132, 15, LAMPLIGHT),
  block(shape('M-52 132C-50 70 50 70 52 132Z', colour), 7),
];

/**
 * Lies at a fixed place on the floor, so it goes into a scene without being moved. The inner
 * border strokes the path taken from a second oval.
 */
export const rug = (colour: string) => [
  oval(0, 775, 290, 74, colour),
  line(oval(0, 775, 252, 56, '').d, tint(colour, 0.45), 5),
];

export const firelight = [
  glow(0, -34, 100, '#FFC46B', 0.1),
  shape('M0 -4C-34 -10 -20 -44 2 -72C6 -48 36 -14 0 -4Z', '#FF9D4D'),
  shape('M0 -4C-16 -8 -10 -26 1 -40C4 -26 16 -8 0 -4Z', LAMPLIGHT),
];

/**
 * The origin is the foot of the flame, with the holder hanging below it.
 */
export const torch = [firelight, soft(shape('M-18 -4H18L4 54H-4Z', '#4A3F6B'))];

export const banner = (colour: string) => [
  shape('M-44 0H44V190L0 156L-44 190Z', colour),
  soft(star(0, 76, 24, LAMPLIGHT), 2),
  line('M-54 0H54', BARK, 9),
];
