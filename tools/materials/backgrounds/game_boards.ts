/*
 * Draws the game backgrounds that are seen as boards from above or as a plain grid: each is a
 * still picture made of nested lists of shapes. The drawings share one space, with x = 0 in the
 * middle and y running down from 0 to 900. Later shapes cover earlier ones, so the order in a list
 * matters. Lawn, tree tops and grandstand are made once around their own origin or across the
 * whole height, and then reused.
 */
import { still } from '../artwork.ts';
import { WHITE } from '../drawing/colours.ts';
import { lettering } from '../drawing/lettering.ts';
import { joined } from '../drawing/shading.ts';
import { at, cycle, disc, line, noise, oval, polar, rect, ring, soft, star, times } from '../drawing/shapes.ts';
import { squares } from './parts/interiors.ts';
import { band, block, grid, PASTELS, place, row } from './parts/layout.ts';

const lawn = [band(0, 900, '#8FD37F'), row(8, (x) => rect(x - 50, 0, 100, 900, '#9AD98A'))];
/**
 * Seven discs, 51.4 degrees apart, go once around the core (7 × 51.4 = 359.8) and give the crown
 * its scalloped edge.
 */
const tree_top = [
  block(joined(disc(0, 0, 36, '#55B97F'), ...times(7, (i) => disc(...polar(i * 51.4, 32), 19, '')))),
  disc(-8, -10, 15, '#72C992'),
];

/** The whole lap lies within the upright stage. */
const LAP =
  'M-215 450V240Q-215 110 -85 110H85C230 110 260 270 160 340C50 410 50 490 160 560C260 630 230 790 85 790H-85Q-215 790 -215 660Z';
/**
 * Three columns at -46, 0 and 46 and twelve levels from -220 to 220 keep the heads of radius 13
 * inside the 160 by 500 stand.
 */
const grandstand = [
  rect(-80, -250, 160, 500, '#E3E6F5', 14),
  grid(3, 12, (column, level) =>
    disc(column * 46 - 46, level * 40 - 220, 13, cycle(PASTELS, Math.floor(noise(column, level) * 5))),
  ),
];

/** On a grid of 5 by 7 cells, all within the upright stage; in one colour, for "touching colour". */
const MAZE_WALLS = 'M1 0H5V7M4 7H0V0M1 0V1M0 2H2V1H3M4 1V3H3V2M1 3H2V4H4M1 3V5M5 5H3V6H2M2 4V5M0 6H1M4 6V7';

/**
 * Several numbers hang together. The track is one path stroked ever thinner, and the 8 finish
 * tiles of 15.25 span its 122 wide road, from -276 to -154 around the straight at -215. Half a
 * soccer field is drawn about (0, 450) and turned by 180 degrees for the other. Maze cells are 116
 * wide, so 5 by 7 of them fill the 580 by 812 floor; the disc at (-232, 102) and the star at (232,
 * 798) are the middles of the first and last cell.
 */
export const GAME_BOARDS = [
  still('Race track|赛车跑道|賽車跑道', [
    lawn,
    line(LAP, '#F7857F', 146),
    line(LAP, WHITE, 134),
    line(LAP, '#8A8FB0', 122),
    line(LAP, '#A5A9C4', 4),
    grid(8, 3, (column, level) =>
      rect(column * 15.25 - 276, 430 + level * 15, 15.25, 15, (column + level) % 2 ? WHITE : '#4A4670'),
    ),
    at(-470, 450, grandstand),
    block(oval(560, 520, 150, 110, '#8FD6F5')),
    place(
      tree_top,
      [-30, 270],
      [-30, 630],
      [440, 180, 1.3],
      [660, 250],
      [-680, 160, 1.2],
      [-690, 700, 1.3],
      [470, 780, 1.1],
      [700, 760],
    ),
  ]),
  still('Soccer field|足球场|足球場', [
    band(0, 900, '#7FCB7A'),
    times(5, (i) => band(i * 180, i * 180 + 90, '#8AD384')),
    line('M-285 70H285V830H-285ZM-285 450H285', WHITE, 6),
    ring(0, 450, 84, WHITE, 6),
    disc(0, 450, 8, WHITE),
    [0, 180].map((angle) =>
      at(
        0,
        450,
        [
          rect(-84, -428, 168, 48, '#B5E3B0'),
          line(`${times(7, (i) => `M${i * 24 - 72} -428v48`).join('')}M-84 -412h168M-84 -396h168`, WHITE, 2),
          line('M-84 -380v-48h168v48M-170 -380v130h340v-130M-60 -250q60 56 120 0', WHITE, 6),
          disc(0, -292, 6, WHITE),
          rect(350, -450, 450, 900, '#B5BCDB'),
          rect(336, -450, 18, 900, '#FFD98F'),
          place(grandstand, [460, 0, 1.05], [660, 0, 1.05]),
          place(tree_top, [460, -360], [660, -360], [460, 360], [660, 360]),
        ],
        1,
        angle,
      ),
    ),
  ]),
  still('Maze|迷宫|迷宮', [
    lawn,
    rect(-290, 44, 580, 812, '#FAEFD3'),
    rect(-290, 0, 116, 60, '#FAEFD3'),
    rect(174, 840, 116, 60, '#FAEFD3'),
    disc(-232, 102, 34, '#BFE3FA'),
    soft(star(232, 798, 32, '#FFD98F')),
    at(-290, 44, line(MAZE_WALLS, '#3F9E6E', 0.16), 116),
    place(
      tree_top,
      [-440, 140, 1.3],
      [-660, 260, 1.1],
      [-480, 760, 1.2],
      [-700, 800],
      [450, 150],
      [680, 130, 1.3],
      [460, 740, 1.3],
      [690, 680],
    ),
    place(
      [disc(0, 0, 110, '#E3E6F5'), disc(0, 0, 92, '#8FD6F5'), ring(0, 0, 54, '#C4EBFA', 5), disc(0, 0, 24, '#E3E6F5')],
      [-540, 490],
      [560, 430],
    ),
  ]),
  {
    ...still('Coordinate grid|坐标网格|座標網格', [
      band(0, 900, '#FBFAFF'),
      squares(0, 900, 50, '#ECE8F7', 2),
      squares(50, 900, 100, '#D6CFED', 2),
      line('M-800 450H800', '#F7958F', 5),
      line('M0 0V900', '#7FB5F2', 5),
      disc(0, 450, 9, '#8A7FC2'),
      line('M270 436l16 14l-16 14', '#F7958F', 5),
      line('M-14 122l14 -16l14 16', '#7FB5F2', 5),
      at(280, 408, lettering('×', '#F7958F', 7), 0.9),
      at(42, 126, lettering('Y', '#7FB5F2', 9), 0.62),
    ]),
    size: 1280, // a unit is a step on the upright and on the wide stage
  },
];
