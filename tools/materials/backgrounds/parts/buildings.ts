/*
 * Draws buildings and street pieces as nested lists of shapes, in coordinates around an origin
 * that the calling scene moves and scales. Upwards is negative, so a height of 290 means a top
 * edge at -290. Pieces that cross the whole picture, such as roads and skylines, take absolute
 * heights instead and go straight into a scene. Darker tones are derived from the colours passed
 * in, so callers choose only the main ones. Within each list the order matters, as later shapes
 * hide the joins of earlier ones.
 */
import { CREAM, dim, shade, tint, WHITE } from '../../drawing/colours.ts';
import {
  arch,
  at,
  both_sides,
  cycle,
  type Drawing,
  disc,
  line,
  noise,
  oval,
  rect,
  shape,
  soft,
  times,
} from '../../drawing/shapes.ts';
import { glow } from './landscape.ts';
import { band, block, grid, LEFT, PASTELS, place, prop, row, WIDTH } from './layout.ts';

// Every building stands on its origin.

const GLASS = '#D5F0FB';
/**
 * Shared with the interiors and the scenes for windows, lamps, flames and stars, so a change here
 * alters them all.
 */
export const LAMPLIGHT = '#FFE29A';

/**
 * x is the middle of the glass but y is its top edge, and the frame adds 5 on each side: pane(38,
 * -100) has glass from 18 to 58 and -100 to -52.
 */
export const pane = (x: number, y: number, width = 40, height = 48, glass = GLASS) => [
  rect(x - width / 2 - 5, y - 5, width + 10, height + 10, WHITE, 5),
  rect(x - width / 2, y, width, height, glass, 2),
  line(`M${x} ${y}v${height}M${x - width / 2} ${y + height / 2}h${width}`, WHITE, 3),
];

/**
 * The chimney comes first so that the roof hides its foot: it goes down to -166, while the roof's
 * slope passes it between about -205 and -183.
 */
export const house = (wall: string, roof: string) => [
  rect(40, -236, 26, 70, dim(roof)),
  rect(-88, -150, 176, 150, wall),
  rect(-88, -150, 176, 16, dim(wall)),
  soft(shape('M-104 -150L0 -240L104 -150Z', roof), 6),
  disc(0, -184, 15, GLASS),
  arch(-38, 0, 48, 92, dim(roof)),
  pane(38, -100),
];

export const awning = (half: number, colour: string, stripes = 8) =>
  times(stripes, (i) => {
    // The stripes split the full width evenly: a half of 128 with 8 stripes gives 32 each. The
    // arc's horizontal radius is half of that, so each scallop is a complete half ellipse that
    // ends on the stripe's left side.
    const width = (2 * half) / stripes;
    return shape(
      `M${i * width - half} 0h${width}v34a${width / 2} ${width / 2.6} 0 0 1 ${-width} 0Z`,
      i % 2 ? '#FFF8EE' : colour,
    );
  });

/**
 * Storeys above the shopfront come from the height: 290 gives one row of windows, 380 two. The
 * awning is painted last so that it overlaps the glass and the door, whose tops are at -130.
 */
export const shop = (wall: string, colour: string, goods: string, height: number) => [
  rect(-130, -height, 260, height, wall),
  block(rect(-138, -height - 18, 276, 26, colour, 6), 7),
  grid(3, Math.floor((height - 200) / 90), (column, level) => pane(column * 78 - 78, level * 90 + 34 - height)),
  rect(-112, -130, 136, 104, GLASS, 6),
  prop(goods, -44, -30, 66),
  rect(46, -130, 64, 130, dim(colour), 4),
  rect(56, -112, 44, 56, GLASS, 4),
  at(0, -172, awning(128, colour)),
];

export const skyline = (base: number, colour: string, windows: string, height: number, count = 14) =>
  row(count, (x, i) => {
    // The 8 is the gap between towers. A noise of 0 gives 45% of the height and 1 gives all of it.
    // Since base feeds the noise, two skylines at different bases get different outlines. The
    // towers are painted down to 900, so the scene must cover them below base with ground.
    const [width, top] = [WIDTH / count - 8, base - height * (0.45 + 0.55 * noise(i, base))];
    return [
      i % 3 === 1 && [rect(x - 22, top - 24, 44, 30, colour), line(`M${x} ${top}v-62`, colour, 5)],
      rect(x - width / 2, top, width, 900 - top, colour, 6),
      grid(
        3,
        Math.floor((base - top - 20) / 44),
        (column, level) =>
          noise(column + level * 3, i) > 0.35 &&
          rect(x + (column - 1) * width * 0.27 - 8, top + 22 + level * 44, 16, 22, windows),
      ),
    ];
  });

/**
 * The rails come first, so the posts stand in front of them. Each post is 20 wide and 70 high
 * including its point.
 */
export const fence = (base: number, colour = '#FFF8EE') => [
  [48, 22].map((height) => band(base - height, base - height + 9, dim(colour))),
  row(40, (x) => shape(`M${x - 10} ${base}v-58l10 -12l10 12v58Z`, colour)),
];

export const street_lamp = (post: string) => [
  line('M0 0V-210', post, 9),
  rect(-13, -26, 26, 30, post, 5),
  shape('M-13 -208L-21 -250H21L13 -208Z', LAMPLIGHT),
  soft(shape('M-26 -251L0 -270L26 -251Z', post), 2),
];

/**
 * Everything is measured from top: 88 units of pavement with its kerb, then asphalt down to 900.
 * With top at 660 the asphalt starts at 748 and the dashes lie at 820 to 830, close to its middle.
 */
export const road = (top: number, asphalt: string, pavement: string) => [
  band(top, 900, pavement),
  row(16, (x) => line(`M${x} ${top + 4}v66`, dim(pavement), 2)),
  band(top + 74, top + 88, dim(pavement)),
  band(top + 88, 900, asphalt),
  row(8, (x) => rect(x - 50, (top + 980) / 2, 100, 10, tint(asphalt, 0.6), 5)),
];

/**
 * The height is that of the wall alone; roof and flag add 144. The flagpole starts 4 below the
 * roof's point and is painted before it, so no gap shows. The window hangs a fixed distance below
 * the wall's top, and light lets a caller have it lit.
 */
export const turret = (wall: string, roof: string, height: number, light = shade(roof)) => [
  rect(-40, -height, 80, height, wall),
  rect(18, -height, 22, height, dim(wall)),
  line(`M0 ${-height - 100}v-42`, dim(roof), 4),
  shape(`M0 ${-height - 144}l40 12l-40 12Z`, '#FFD27D'),
  soft(shape(`M-50 ${-height}L0 ${-height - 104}L50 ${-height}Z`, roof), 4),
  arch(-2, 76 - height, 24, 44, light),
];

/**
 * The depth comes from order: two dimmed turrets and the tall middle one stand behind the wall,
 * which hides their lower parts, and the outer pair is painted after it.
 */
export const castle = (wall: string, roof: string) => [
  place(turret(dim(wall), roof, 270), [-92, 0, 0.95], [92, 0, 0.95]),
  at(0, 0, turret(wall, roof, 290), 1.15),
  rect(-180, -150, 360, 150, wall),
  times(7, (i) => rect(i * 44 - 146, -172, 28, 26, wall, 3)),
  place(rect(0, 0, 30, 13, dim(wall), 3), [-130, -110], [-104, -60], [84, -118], [96, -48]),
  place(turret(wall, roof, 200), [-190, 0], [190, 0]),
  arch(0, 0, 112, 128, dim(wall)),
  arch(0, 0, 88, 116, shade(roof)),
];

/** A Chinese roof with upturned eaves, which lie at the origin's height. */
export const eaves = (half: number, colour: string) => [
  block(
    shape(
      `M${-half - 34} -30Q${-half} -16 ${-half + 56} -76H${half - 56}Q${half} -16 ${half + 34} -30Q${half + 20} 2 ${half - 10} 2H${10 - half}Q${-half - 20} 2 ${-half - 34} -30Z`,
      colour,
    ),
    12,
  ),
  line(`M${42 - half} -88q4 12 16 12H${half - 58}q12 0 16 -12`, tint(colour, 0.3), 9),
];

/**
 * The side roofs come before the middle one, which therefore lies on top. It sits at -272, low
 * enough to cover the top edge of the panel at -280.
 */
export const chinese_gate = (pillars: string, roof: string) => [
  both_sides([
    rect(62, -220, 24, 220, pillars),
    rect(176, -180, 22, 180, pillars),
    rect(54, -22, 40, 22, CREAM, 4),
    rect(168, -22, 38, 22, CREAM, 4),
  ]),
  rect(-204, -190, 408, 30, dim(pillars)),
  rect(-100, -280, 200, 100, pillars),
  both_sides(at(150, -186, eaves(84, roof), 0.8)),
  rect(-54, -250, 108, 44, '#FFD27D', 6),
  [-28, 0, 28].map((x) => disc(x, -228, 8, pillars)),
  at(0, -272, eaves(130, roof)),
];

/**
 * Unlike the buildings it hangs from its origin: the cord runs down from 0 to 106 and the body is
 * centred on 44.
 */
export const lantern = [
  glow(0, 44, 62, LAMPLIGHT, 0.1),
  line('M0 0V106', '#FFD27D', 4),
  rect(-14, 14, 28, 60, '#FFD27D', 4),
  oval(0, 44, 35, 26, '#F2635A'),
  oval(0, 44, 17, 26, '#FA8670'),
];

/** Things on a string that sags four times across the width. */
export const garland = (top: number, cord: string, per_sag: number, draw: (index: number) => Drawing) => [
  line(`M${LEFT} ${top}${'q200 120 400 0'.repeat(4)}`, cord, 3),
  row(4 * per_sag, (x, i) => {
    // Finds where an item sits along its own sag. The curve's control point is halfway across and
    // 120 down, so x grows evenly with t and the depth is 2t(1 - t) * 120, the 240 used here. With
    // 7 items per sag, the fourth has t = 0.5 and hangs 60 below the ends. Changing the 120 in the
    // path means changing the 240.
    const t = ((i % per_sag) + 0.5) / per_sag;
    return at(x, top + 240 * t * (1 - t), draw(i));
  }),
];

/**
 * The flags tilt with the cord, from 24 degrees at one end of a sag through 0 at the middle to
 * -24. The 7 appears in both places and has to stay the same.
 */
export const bunting = (top: number) =>
  garland(top, WHITE, 7, (i) => at(0, 0, soft(shape('M-19 2H19L0 44Z', cycle(PASTELS, i)), 2), 1, 24 - 8 * (i % 7)));
