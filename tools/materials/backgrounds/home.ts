/*
 * Composes rooms of a house from shared interior parts and a few pieces of furniture defined here.
 * Each scene begins with the room, which paints wall, pattern and floor, so it has to come first
 * or it would cover everything else. Furniture has its foot at y 0 and is set down between about
 * 640 and 670, a little below the floor line at 630, so that it stands in front of the skirting.
 * Wall pieces are placed by their middle. Within a scene, later entries cover earlier ones, so
 * contents come before whatever should hide their lower part.
 */
import { still } from '../artwork.ts';
import { dim, SLATE, tint, WHITE } from '../drawing/colours.ts';
import { without } from '../drawing/shading.ts';
import {
  at,
  both_sides,
  cycle,
  disc,
  fade,
  line,
  noise,
  oval,
  rect,
  ring,
  shape,
  soft,
  star,
  times,
  turn,
  twinkle,
} from '../drawing/shapes.ts';
import { awning, bunting, LAMPLIGHT } from './parts/buildings.ts';
import {
  books,
  chequered,
  cupboards,
  day_view,
  FLOOR,
  framed,
  pendant,
  planks,
  pot_plant,
  room,
  rug,
  shelf,
  squares,
  stripes,
  table,
  WOOD,
  wall_clock,
  window_on,
} from './parts/interiors.ts';
import { band, block, PASTELS, place, prop, scatter } from './parts/layout.ts';
import { BARK } from './parts/plants.ts';

/**
 * Fills the 200 unit square that window_on frames. The crescent is cut out of the disc, not
 * painted over with a second one, so the sky colour can change without leaving a visible patch.
 */
const night_view = [
  rect(-100, -100, 200, 200, '#4A4690'),
  without(disc(44, -48, 28, LAMPLIGHT), disc(58, -56, 25, '')),
  place(twinkle(0, 0, 9, LAMPLIGHT), [-44, -56], [-30, 40], [48, 52, 0.7]),
];

/**
 * The order does the bedding: sheet, then the tilted pillow, then the blanket, whose lighter
 * turned-down edge starts at -66 and so overlaps the pillow, which reaches -62 before it is
 * tilted. The sheet ends 40 above the floor, and only the end boards go down to it.
 */
const bed = [
  rect(-170, -190, 26, 190, WOOD, 13),
  rect(150, -130, 24, 130, WOOD, 12),
  rect(-150, -96, 304, 56, WHITE, 10),
  at(-104, -112, block(rect(-42, -20, 84, 40, '#FFF3D6', 18), 6), 1, 12),
  block(rect(-66, -120, 220, 92, '#8CB5F5', 22)),
  rect(-66, -120, 36, 92, '#C4DBFC', 14),
  place(soft(star(0, 0, 11, '#FFF3D6'), 1), [10, -90], [60, -64], [112, -92]),
];

/**
 * Half of the sofa is described and both_sides mirrors it. The seat starts at x 2, so the two
 * seats leave a gap of 4 in the middle. The arms start at 150, overlapping the seat's end at 162,
 * and bring the full width to 404.
 */
const sofa = (colour: string) => [
  both_sides(rect(140, -20, 18, 20, BARK, 4)),
  rect(-170, -190, 340, 160, dim(colour), 36),
  both_sides([block(rect(2, -86, 160, 68, colour, 16)), block(rect(150, -126, 52, 110, colour, 24))]),
  at(-104, -120, rect(-34, -34, 68, 68, '#FFD98F', 14), 1, -12),
  at(104, -120, rect(-34, -34, 68, 68, '#FFF3E6', 14), 1, 12),
];

/**
 * The line at -232 divides the two doors, and each handle stays on its own side of it. The round
 * magnet comes after the note so that it lies on top of the note's upper edge.
 */
const fridge = [
  block(rect(-76, -360, 152, 360, '#F2F6FC', 20)),
  line('M-74 -232H74', '#CFD9EB', 5),
  line('M-52 -300v44M-52 -208v64', '#A9B6D4', 8),
  at(20, -160, rect(-22, -26, 44, 52, '#FFE9A9'), 1, 7),
  disc(22, -184, 6, '#F79C94'),
];
/**
 * The origin is the foot of the pipe, so y should be the surface it stands on; the spout ends 40
 * to the right.
 */
const tap = line('M0 0V-52a20 20 0 0 1 40 0', '#A9B6D4', 11);
/**
 * Each string is 34 longer than the one before, and the balloon's middle moves up with it. A
 * string ends 8 units inside its balloon, which is painted afterwards and hides the end. All three
 * strings meet at the origin and fan out by -15.6, 13.2 and -1.2 degrees.
 */
const balloons = [-26, 22, -2].map((angle, i) =>
  turn(angle * 0.6, [
    line(`M0 0V${-230 - i * 34}`, WHITE, 2.5),
    block(oval(0, -270 - i * 34, 40, 48, cycle(PASTELS, i * 3))),
  ]),
);

/**
 * Heights here depend on each other. The kitchen worktop is 168 above 650, so the tap, teapot,
 * bread and pineapple all stand at 482. Its cooker, 220 wide, covers exactly the middle two of the
 * ten cupboards, from -110 to 110 around the shared origin. In the bathroom the foam and the chick
 * are painted before the tub, which hides their lower parts. At the party the awning serves as the
 * tablecloth: with half widths of 176 against 170 it hangs just beyond the table's edges.
 */
export const HOME = [
  still('Bedroom|卧室|臥室', [
    room(
      '#D9D3F7',
      planks('#F2D9B8'),
      scatter(26, 30, 560, () => soft(star(0, 0, 9, '#E8E3FC'), 1)),
    ),
    rug('#B9E3DB'),
    at(130, 260, window_on(night_view, '#FFC98F')),
    at(-180, 300, shelf('rocket', 'teddy-bear', 'alarm-clock')),
    at(-110, 670, bed),
    at(190, 650, [
      cupboards(1, '#FFD9A9', 100),
      line('M0 -100V-150', BARK, 7),
      soft(shape('M-36 -150L-22 -200H22L36 -150Z', LAMPLIGHT)),
    ]),
    at(-570, 650, cupboards(2, '#A9CFF5', 380)),
    at(540, 650, [table(140), prop('globe-showing-asia-australia', -70, -118, 80), at(50, -118, books(4, 2))]),
    at(540, 280, framed('sauropod')),
  ]),
  still('Living room|客厅|客廳', [
    room('#FDEBD0', planks('#E8C49E'), stripes('#FBE3C2')),
    rug('#F7C4B8'),
    at(0, 0, pendant('#7FC7C2')),
    at(-90, 320, framed('sunflower')),
    at(80, 330, framed('sailboat'), 0.85),
    at(0, 660, sofa('#7FCBC2')),
    at(265, 655, pot_plant()),
    at(-265, 650, [line('M0 0V-270M-28 0H28', BARK, 8), soft(shape('M-44 -270L-28 -340H28L44 -270Z', '#FFD27D'))]),
    at(-560, 300, window_on(day_view, '#F7A99E'), 1.15),
    at(560, 650, [
      cupboards(3, WOOD, 90),
      rect(-30, -112, 60, 22, SLATE),
      rect(-140, -274, 280, 166, '#565C85', 12),
      rect(-128, -262, 256, 142, '#A9DBF7', 5),
      prop('spouting-whale', 0, -140, 100),
    ]),
    at(560, 220, wall_clock('#F79C94')),
  ]),
  still('Kitchen|厨房|廚房', [
    room('#FFF3D6', chequered('#D3E8E3'), [band(340, FLOOR, '#FFFCF5'), squares(340, FLOOR, 50, '#F0E6D3')]),
    at(-110, 650, [cupboards(10, '#8FD3C2', 150), block(rect(-560, -168, 1120, 22, WOOD, 6), 6)]),
    at(-110, 650, [
      rect(-110, -150, 220, 150, '#E8ECF7'),
      rect(-84, -104, 168, 82, '#6B7199', 10),
      rect(-70, -92, 140, 58, '#FFD9A0', 6),
      [-66, -22, 22, 66].map((x) => disc(x, -126, 8, SLATE)),
      block(rect(-56, -232, 112, 64, '#F7958A', 12)),
      line('M-68 -232H68M0 -234v-10', '#E87A73', 10),
    ]),
    at(-110, 0, [rect(-36, 0, 72, 220, '#CFD6EB'), soft(shape('M-40 200H40L116 280H-116Z', '#DDE3F2'), 6)]),
    at(170, 270, window_on(day_view), 0.85),
    at(150, 482, tap),
    at(-490, 290, cupboards(3, '#8FD3C2', 160)),
    prop('teapot', -400, 482, 80),
    prop('bread', -560, 482, 70),
    prop('pineapple', 350, 482, 76),
    at(570, 655, fridge),
    at(570, 190, wall_clock('#8FD3C2')),
  ]),
  still('Bathroom|浴室', [
    room('#CDEBF7', chequered('#E3DFF7'), [squares(0, FLOOR, 80, '#E3F5FC', 4), band(400, 424, '#8CC6F5')]),
    rug('#FFD9E3'),
    at(-170, 520, [
      line('M0 0V-290Q0 -330 40 -330H70V-306', '#A9B6D4', 12),
      shape('M34 -280C38 -320 102 -320 106 -280Z', '#94A3C7'),
      line('M48 -260l-8 50M70 -260v70M92 -260l8 50', '#8CCFF5', 5),
    ]),
    at(0, 670, [
      times(8, (i) => disc(i * 46 - 160, -156 - 14 * noise(i), 30 + 10 * noise(i, 1), '#F2FAFF')),
      prop('front-facing-baby-chick', 110, -184, 56),
      both_sides(line('M130 -26l14 22', '#FFD27D', 18)),
      block(shape('M-210 -140H210Q206 -16 120 -16H-120Q-206 -16 -210 -140Z', WHITE), 16),
      block(rect(-226, -156, 452, 26, '#F7A9BD', 13), 7),
    ]),
    place(
      [fade(0.5, disc(0, 0, 20, WHITE)), ring(0, 0, 20, WHITE, 3)],
      [60, 380],
      [150, 300, 1.4],
      [230, 390, 0.7],
      [90, 210, 0.8],
    ),
    at(520, 650, [
      cupboards(2, '#FFD9A9', 150),
      at(-20, -180, tap, 0.8),
      rect(-90, -184, 180, 36, WHITE, 14),
      disc(0, -370, 92, WHITE),
      disc(0, -370, 80, '#B5DFF7'),
      line('M-40 -370l44 -44M-20 -346l50 -50', '#E3F5FC', 7),
    ]),
    at(-540, 440, [
      line('M-100 0H100', '#A9B6D4', 9),
      block(rect(-80, -8, 72, 140, '#FFD27D', 8)),
      block(rect(8, -8, 72, 110, '#8FD9B6', 8)),
    ]),
    at(-540, 270, shelf('lotion-bottle', 'soap', 'toothbrush')),
  ]),
  still('Birthday party|生日派对|生日派對', [
    room(
      '#FFDDE3',
      planks('#FAE6C9'),
      scatter(46, 200, 580, (i) => at(0, 0, rect(-7, -4, 14, 8, tint(cycle(PASTELS, i), 0.2), 2), 1, i * 50)),
    ),
    bunting(30),
    bunting(130),
    place(balloons, [-235, 640], [235, 640, 0.95], [-660, 640, 1.1], [660, 640, 1.1]),
    at(0, 660, [
      table(170),
      prop('birthday-cake', 0, -122, 150),
      prop('cupcake', -120, -122, 48),
      prop('cup-with-straw', 120, -122, 52),
      at(0, -124, awning(176, '#A9CFF5', 11)),
    ]),
    prop('wrapped-gift', -470, 660, 120),
    prop('wrapped-gift', -380, 670, 76),
    prop('teddy-bear', 440, 660, 120),
  ]),
];
