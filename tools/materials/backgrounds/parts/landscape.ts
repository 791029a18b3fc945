/*
 * Builds outdoor scenery, from skies and hills to rocks and birds, as layers for a background 1600
 * wide and 900 high. Hills and skies share one curve from wave, which below closes down to the
 * bottom edge, so a later layer hides what lies under its edge and callers must list layers from
 * back to front. Repeated details get their positions from scatter, row or place, while single
 * objects such as mountain, rock and cloud are drawn around their own origin for the caller to
 * move.
 */
import { dim, mix, tint, WHITE } from '../../drawing/colours.ts';
import { within } from '../../drawing/shading.ts';
import { at, disc, fade, line, noise, oval, shape, sin, soft, times, twinkle } from '../../drawing/shapes.ts';
import { band, LEFT, place, row, scatter, WIDTH } from './layout.ts';

/** A smooth line whose waves fit the width a whole number of times. */
export function wave(base: number, height: number, count: number, shift = 0) {
  // The weights 0.7 and 0.3 add up to 1, so the height stays within `height` of `base`: 600 with
  // 10 gives 590 to 610.
  const y = (x: number) => {
    // The angle runs from -180 to 180 degrees across the width, so a whole `count` gives both
    // edges the same height. A fractional one would leave a step where they meet.
    const angle = (360 * x) / WIDTH;
    return base + height * (0.7 * sin(count * angle + shift) + 0.3 * sin((2 * count + 1) * angle + 2.3 * shift));
  };
  const curves = times(41, (i) => {
    const x = LEFT + 40 * i;
    // Each sample is a control point, and each piece ends midway to the next sample. Neighbouring
    // pieces therefore share a tangent, which keeps the line free of corners.
    return `Q${x} ${y(x)} ${x + 20} ${(y(x) + y(x + 40)) / 2}`;
  });
  return `M${LEFT - 20} ${(y(LEFT - 40) + y(LEFT)) / 2}${curves.join('')}`;
}

/**
 * Expects an open path running left to right from LEFT - 20, as wave returns it; the added part
 * drops to 900 and runs back under the start.
 */
const below = (edge: string, colour: string) => shape(`${edge}V900H${LEFT - 20}Z`, colour);

/** A sheet of card with a light cut edge, down to the bottom. */
export function hill(base: number, colour: string, height = 10, count = 2) {
  // Taking the shift from `base` gives hills at different heights different waves, so stacked ones
  // do not run parallel.
  const edge = wave(base, height, count, base * 7);
  return [below(edge, colour), line(edge, tint(colour, 0.25), 4)];
}

/**
 * Six waves are laid over the top colour, each hiding the lower part of the one before. With a
 * horizon of 620 they start near 89 and end near 531, where the mix reaches the full bottom
 * colour.
 */
export const sky = (top: string, bottom: string, horizon = 620) => [
  band(0, 900, top),
  times(6, (i) => below(wave(((i + 1) * horizon) / 7, 14, 2, i * 70), mix(top, bottom, (i + 1) / 6))),
];

export const day_sky = (horizon = 620) => sky('#8FD3F7', '#E6F7F7', horizon);
export const night_sky = () => [sky('#272356', '#574A94'), stars(500)];

/**
 * Indexes divisible by four become twinkles, so 46 stars hold 12 of them.
 */
export const stars = (bottom: number, count = 46) =>
  scatter(count, 16, bottom, (i) => (i % 4 ? disc(0, 0, 2.6, '#B9B0E8') : twinkle(0, 0, 11, '#FFE9B0')));

/**
 * The inner disc lies over the outer one, so the tint is stronger within 0.7 of the radius.
 */
export const glow = (x: number, y: number, r: number, colour: string, strength = 0.14) =>
  [1, 0.7].map((part) => fade(strength, disc(x, y, r * part, colour)));

export const sun = (x: number, y: number, r = 58, colour = '#FFE58F') => [
  glow(x, y, r * 2.1, colour, 0.22),
  disc(x, y, r, colour),
];

export const moon = (x: number, y: number, scale = 1) =>
  at(
    x,
    y,
    [
      glow(0, 0, 150, '#FEE6C4', 0.07),
      disc(0, 0, 66, '#FEE6C4'),
      place(disc(0, 0, 12, '#FAD8AD'), [-24, -16], [18, 22, 1.4], [16, -34, 0.6]),
    ],
    scale,
  );

export const cloud = (colour = WHITE) =>
  shape('M-58 22C-84 22 -82 -8 -58 -6C-54 -32 -20 -34 -10 -17C6 -44 42 -30 38 -3C66 -8 72 22 48 22Z', colour);

export const clouds = (colour = WHITE) =>
  place(cloud(colour), [-610, 150, 1.4], [-190, 110, 1.05], [215, 235, 0.85], [560, 120, 1.2]);

/** A row of round humps, filled down to the bottom: a hedge, a far wood or a bank of clouds. */
export const humps = (base: number, colour: string, count = 16) => [
  times(count + 1, (i) => {
    // The wrapped index gives the extra hump on the right edge the same radius as the first on the
    // left, so the two halves match when the edges meet.
    const r = (WIDTH / count) * (0.58 + 0.3 * noise(i % count, base));
    return disc(LEFT + (i * WIDTH) / count, base + r * 0.25, r, colour);
  }),
  band(base, 900, colour),
];

export const mountain = (colour: string, snow?: string) => {
  const body = shape('M-300 0L-24 -296Q0 -318 24 -296L300 0Z', colour);
  // The zigzag is the snow line. The cap is far larger than the peak and relies on within to trim
  // it; without `snow` it is built but not drawn.
  const cap = shape('M-140 -190L-70 -206L-40 -172L0 -210L44 -176L70 -212L140 -190V-330H-140Z', snow ?? colour);
  const lee = shape('M6 -330L30 -200L-6 -130L60 0H320V-330Z', '#3558C9');
  return [body, snow && within(body, cap), fade(0.1, within(body, lee))];
};

/**
 * The smoke comes first so that the cone hides its lowest puff, and the lava comes last to cover
 * the rim.
 */
export const volcano = (colour: string) => [
  place(disc(0, 0, 34, tint(colour, 0.45)), [10, -330, 0.8], [44, -376, 1.1], [104, -404, 1.4], [150, -392]),
  shape('M-320 0Q-120 -110 -62 -290H62Q120 -110 320 0Z', colour),
  shape('M20 -290H62Q120 -110 320 0H110Q40 -130 20 -290Z', dim(colour)),
  shape(
    'M-62 -292Q0 -306 62 -292L80 -240Q62 -220 50 -248Q40 -150 18 -190Q12 -260 -8 -246Q-26 -196 -42 -250Q-64 -214 -80 -240Z',
    '#FF9558',
  ),
];

export const ripples = (top: number, bottom: number, colour: string) =>
  scatter(16, top, bottom, () => line('M-30 0q15 10 30 0q15 10 30 0', colour, 4));

/**
 * `bottom` limits only the ripples; the water itself reaches 900.
 */
export const water = (top: number, colour: string, bottom = 880) => [
  band(top, 900, colour),
  ripples(top + 24, bottom, tint(colour, 0.4)),
];

export const rock = (colour: string) => [
  soft(shape('M-52 0L-40 -36L-6 -56L34 -42L54 0Z', colour), 5),
  soft(shape('M34 -42L54 0H8L20 -22Z', dim(colour)), 5),
];

export const pebbles = (top: number, colour: string) => scatter(13, top, 880, () => oval(0, 0, 15, 6, colour));

export const crystal = (colour: string) =>
  place(
    [shape('M-14 0L-22 -84L0 -116L22 -84L14 0Z', colour), shape('M0 0V-116L22 -84L14 0Z', tint(colour, 0.4))],
    [-16, 4, 0.66, -30],
    [16, 4, 0.78, 26],
    [0, 6],
  );

/** Points that hang from the top edge. */
export const stalactites = (colour: string, length: number, count: number) => [
  band(0, length * 0.2, colour),
  row(count, (x, i) =>
    soft(
      shape(
        `M${x - 800 / count - 14} 0L${x} ${length * (0.45 + 0.55 * noise(i, count))}L${x + 800 / count + 14} 0Z`,
        colour,
      ),
      7,
    ),
  ),
];

/** The flat ground of a platform game, cut open. */
export const level_ground = (top: number, cover: string, soil: string) => [
  band(top, 900, soil),
  pebbles(top + 80, dim(soil)),
  row(32, (x) => [disc(x, top + 32, 26, dim(soil)), disc(x, top + 25, 25, cover)]),
  band(top, top + 26, cover),
  band(top, top + 7, tint(cover)),
];

/**
 * Odd beams are 110 wide at the top and even ones 60. The one at -520 spans -520 to -460 above and
 * -670 to -480 below, so it leans left.
 */
export const sunbeams = (colour: string, bottom = 760) =>
  [-520, -180, 110, 470].map((x, i) =>
    fade(0.11, shape(`M${x} 0h${60 + (i % 2) * 50}L${x + 40} ${bottom}h-190Z`, colour)),
  );

export const snowfall = () => scatter(44, 20, 620, () => fade(0.8, disc(0, 0, 4.5, WHITE)));

export const birds = (colour: string) =>
  place(line('M-16 0Q-8 -10 0 2Q8 -10 16 0', colour, 3.5), [0, 0], [48, -24, 0.8], [78, 12, 0.65]);
