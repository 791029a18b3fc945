/*
 * Assembles the school backgrounds: three indoor rooms, the school front, a running track and a
 * basketball court. Each scene is a title and a list of drawings painted in order, so walls,
 * floors and sky come first and furniture or trees last. The pieces used in them stand on y = 0
 * and are moved by at or place. Only place repeats an item beyond the opposite edge, and only from
 * 600 outwards, so something that may cross an edge needs place rather than at.
 */
import { still } from '../artwork.ts';
import { dim, WHITE } from '../drawing/colours.ts';
import { lettering } from '../drawing/lettering.ts';
import { within } from '../drawing/shading.ts';
import {
  arch,
  at,
  both_sides,
  cycle,
  disc,
  line,
  oval,
  rect,
  shape,
  soft,
  star,
  times,
  turn,
} from '../drawing/shapes.ts';
import { awning, bunting, LAMPLIGHT, pane } from './parts/buildings.ts';
import {
  banner,
  bookcase,
  books,
  chequered,
  cupboards,
  day_view,
  door,
  FLOOR,
  pendant,
  planks,
  room,
  rug,
  shelf,
  squares,
  table,
  WOOD,
  wall_clock,
  window_on,
} from './parts/interiors.ts';
import { cloud, clouds, day_sky, humps } from './parts/landscape.ts';
import { band, block, grid, PASTELS, place, prop, row } from './parts/layout.ts';
import { bush, tree } from './parts/plants.ts';

/**
 * Built once and shared by the four desks of the classroom. The panel and the blue bar come after
 * the table so that they lie over it. The desk at -680 is far enough out for place to draw it
 * again at 920.
 */
const desk = [table(80, WOOD, 100), rect(-56, -88, 112, 30, dim(WOOD), 4), rect(-34, -120, 62, 12, '#8CC6F5', 3)];

/**
 * Stands on y = 0, so a flask rests on the laboratory bench when placed at 492: the bench is set
 * at 650 and its top begins 158 higher. Flasks of other sizes keep that same height because
 * scaling leaves the foot where it is.
 */
const flask = (liquid: string) => {
  // This outline is both the visible glass and the mask for the liquid, so a change to it reshapes
  // the two together.
  const glass = shape('M-13 -110H13V-70L48 -12Q52 0 38 0H-38Q-52 0 -48 -12L-13 -70Z', '#F5FCFF');
  // The liquid is a plain rectangle wider than the flask, cut to the glass, which gives it a level
  // surface at -46 and slanted sides. The rim follows to cover the open neck, and the bubbles rise
  // above it from -136 to -190.
  return [
    glass,
    within(glass, rect(-60, -46, 120, 50, liquid)),
    rect(-19, -116, 38, 9, WHITE, 4),
    place(disc(0, 0, 7, liquid), [4, -136], [-10, -164, 0.7], [10, -190, 1.2]),
  ];
};

/**
 * Stands on y = 0 with its middle at x = 0. The grid puts windows at 160, 242, 324 and 406 on two
 * floors, and mirroring makes 16 of them. The central block comes after the wings so that it
 * covers the wall and roof edge behind it. The gable, flagpole and flag are chained by their
 * heights: the pole starts at the peak at -440 and the flag hangs from its top at -510.
 */
const school_house = [
  rect(-460, -250, 920, 250, '#FFE6C4'),
  rect(-474, -272, 948, 30, '#F2958A', 8),
  both_sides(grid(4, 2, (column, level) => pane(160 + column * 82, level * 104 - 208, 48, 58))),
  rect(-110, -350, 220, 350, '#FFF3DF'),
  soft(shape('M-130 -350L0 -440L130 -350Z', '#F2958A'), 6),
  at(0, -280, wall_clock('#F2958A')),
  arch(0, 0, 124, 170, '#8CB5E8'),
  line('M0 -168V0', WHITE, 5),
  line('M0 -440v-70', '#A9B6D4', 5),
  shape('M0 -510l56 18l-56 18Z', '#FFD27D'),
];

/**
 * Titles hold the English name, then the Chinese one, with a third part where traditional
 * characters differ. Positions within a scene depend on each other. On the track, lines start
 * every 75 from 558, so the first lane runs from 563 to 633 and its number sits at 598, the
 * middle. The chequered strip has 12 rows of 25, which fill the 300 between 560 and 860. In the
 * stand, `column >> 2` gives four neighbouring seats one colour. In front of the school, the path
 * runs on to 730 to join the pavement, which begins at 720 in the same colour.
 */
export const SCHOOL = [
  still('Classroom|教室', [
    room('#FBF3D9', planks('#EDD0A9'), band(480, FLOOR, '#C9E8CF')),
    bunting(10),
    at(0, 330, [
      rect(-270, -140, 540, 280, WOOD, 12),
      rect(-256, -126, 512, 252, '#4F8F7D', 5),
      at(-130, -72, lettering('1+2=3', '#E3F5EB', 5), 0.85),
      line(star(190, -70, 28, '').d, LAMPLIGHT, 4),
      rect(-280, 134, 560, 14, dim(WOOD), 5),
      rect(150, 120, 50, 14, '#F79C94', 3),
      rect(100, 127, 30, 7, WHITE, 3),
    ]),
    at(-560, 310, window_on(day_view, '#A9D6F5'), 1.1),
    at(600, FLOOR, door('#8CC6E8')),
    at(390, 250, wall_clock('#F79C94')),
    at(
      -190,
      660,
      [cupboards(2, WOOD, 110), prop('globe-showing-asia-australia', -50, -110, 70), prop('red-apple', 50, -110, 36)],
      0.9,
    ),
    place(desk, [210, 680], [-480, 720, 1.1], [-680, 720, 1.1], [420, 720, 1.1]),
  ]),
  still('Library|图书馆|圖書館', [
    room('#E8DCC9', planks('#D9B48F')),
    rug('#A9C9E8'),
    [-660, -410, 410, 660].map((x, i) => at(x, 645, bookcase(5, i * 7, '#C99A70'))),
    place(bookcase(5, 40, '#C99A70'), [-235, 645], [235, 645]),
    at(0, 480, [
      arch(0, 0, 190, 340, WHITE),
      arch(0, -10, 168, 318, '#BDE6FA'),
      at(-6, -190, cloud(), 0.7),
      line('M0 -326V-10M-84 -120H84M-84 -230H84', WHITE, 7),
    ]),
    at(0, 660, [table(100), prop('open-book', -20, -118, 70), at(56, -118, books(2, 5), 0.7)]),
    line(
      `M500 660L540 240M570 660L610 240${times(6, (i) => `M${506 + i * 6} ${600 - i * 64}h70`).join('')}`,
      '#F2DDB8',
      10,
    ),
    place(pendant('#6FB89E'), [-400, -20], [0, -30], [400, -20]),
  ]),
  still('Science lab|科学实验室|科學實驗室', [
    room('#D6F0EE', chequered('#DDE0F2'), squares(0, FLOOR, 160, '#C9E8E6', 3)),
    at(0, 220, [
      rect(-150, -110, 300, 220, WHITE, 14),
      [0, 60, 120].map((angle) => turn(angle, line(oval(0, 0, 88, 32, '').d, '#8CB5F0', 5))),
      disc(0, 0, 15, '#F79C94'),
      disc(88, 0, 8, '#FFD27D'),
      disc(-44, -76, 8, '#8FD9B6'),
    ]),
    at(0, 650, [cupboards(12, '#B5BDEB', 140), block(rect(-672, -158, 1344, 22, '#F5F7FF', 6), 6)]),
    line('M-200 380Q-200 340 -150 350T-100 420', WHITE, 8),
    at(-200, 492, flask('#F794C2')),
    at(-100, 492, flask('#8FDB8F'), 0.7),
    at(560, 492, flask('#FFC46B'), 1.1),
    prop('microscope', 190, 492, 130),
    prop('laptop', -500, 492, 130),
    prop('petri-dish', 40, 492, 56),
    at(-520, 250, shelf('test-tube', 'magnet', 'dna', 'alembic')),
    at(480, 190, shelf('potted-plant', 'books', 'ringed-planet')),
  ]),
  still('School|学校|學校', [
    day_sky(),
    clouds(),
    humps(560, '#A9DBB0'),
    at(0, 620, school_house),
    band(620, 900, '#B5E09E'),
    shape('M-70 620H70L150 730H-150Z', '#F2E8D9'),
    band(720, 900, '#F2E8D9'),
    squares(720, 900, 100, '#E8DBC7'),
    place(tree('#72C78F'), [-580, 670, 1.4], [600, 670, 1.5]),
    place(bush('#72C78F'), [-170, 650, 0.8], [170, 650, 0.8], [-360, 650, 0.7], [360, 650, 0.7]),
  ]),
  still('Running track|操场跑道|操場跑道', [
    day_sky(480),
    clouds(),
    humps(400, '#A9DBB0'),
    at(0, 500, [
      rect(-520, -150, 1040, 150, '#DDE3F5'),
      grid(26, 3, (column, level) => rect(column * 39 - 503, level * 44 - 136, 30, 28, cycle(PASTELS, column >> 2), 7)),
      [-510, -170, 170, 510].map((x) => line(`M${x} 0V-230`, '#B5BFDB', 9)),
      at(0, -250, awning(540, '#8CC6F5', 24)),
    ]),
    place(tree('#72C78F'), [-660, 520], [670, 520, 1.1]),
    band(500, 900, '#A5DB8F'),
    band(560, 860, '#EE9A85'),
    times(5, (i) => band(558 + i * 75, 563 + i * 75, '#FFF3EB')),
    rect(-200, 560, 9, 300, '#FFF3EB'),
    times(4, (i) => at(-250, 598 + i * 75, lettering(String(i + 1), '#FFF3EB', 7), 0.9)),
    grid(2, 12, (column, level) =>
      rect(660 + column * 25, 560 + level * 25, 25, 25, (column + level) % 2 ? WHITE : '#C2705F'),
    ),
  ]),
  still('Basketball court|篮球场|籃球場', [
    room('#D3E3F7', planks('#F5CF9B'), [band(470, FLOOR, '#8CAFE8'), row(6, (x) => pane(x, 50, 190, 90))]),
    shape('M-110 632H110L170 780H-170Z', '#F2AD85'),
    line('M-110 634L-170 780H170L110 634M-170 780Q0 860 170 780M-480 634C-620 960 620 960 480 634', WHITE, 6),
    at(0, 300, [
      rect(-12, 0, 24, 330, '#7F8FBD'),
      block(rect(-130, -100, 260, 170, WHITE, 12)),
      line('M-44 -30h88v70h-88Z', '#F7857F', 7),
      line('M-42 50L-26 124M-14 50L-9 124M14 50L9 124M42 50L26 124M-35 78H35M-30 104H30', '#F5F7FF', 4),
      line('M-48 48H48', '#FF8A55', 10),
    ]),
    at(480, 290, [
      rect(-130, -60, 260, 120, '#4A5285', 12),
      place(lettering('00', LAMPLIGHT, 6), [-64, 0, 1.1], [64, 0, 1.1]),
      place(disc(0, 0, 4, WHITE), [0, -12], [0, 12]),
    ]),
    place(banner('#F7958A'), [-560, 210], [-420, 210]),
    at(-560, 650, [table(150, WOOD, 50), prop('basketball', -60, -58, 56), prop('trophy', 60, -58, 76)]),
  ]),
];
