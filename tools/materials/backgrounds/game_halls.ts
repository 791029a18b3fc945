/*
 * Builds indoor and underground game scenes as lists of drawings, painted in order, so each later
 * entry covers what lies beneath it. A scene starts with a full-height band of colour and then
 * adds distant shapes, walls, floor and foreground. Coordinates are absolute: x runs from -800 to
 * 800 with 0 in the middle, and y from 0 at the top to 900. Motifs used several times are drawn
 * once around their own origin and then placed, while the shared parts supply the floor level and
 * wall textures.
 */
import { still } from '../artwork.ts';
import { mix, WHITE } from '../drawing/colours.ts';
import { without } from '../drawing/shading.ts';
import {
  arch,
  around,
  at,
  cycle,
  disc,
  line,
  noise,
  oval,
  rect,
  ring,
  shape,
  through,
  times,
  twinkle,
} from '../drawing/shapes.ts';
import { banner, chequered, FLOOR, masonry, squares, torch } from './parts/interiors.ts';
import { crystal, glow, hill, mountain, pebbles, rock, stalactites, stars } from './parts/landscape.ts';
import { band, block, grid, PASTELS, place, prop, row, scatter } from './parts/layout.ts';
import { planet, ringed_planet } from './parts/planets.ts';
import { pine } from './parts/plants.ts';

/**
 * Ten teeth at 36 degree steps reach 88 units from the centre, and they start at 62 so that they
 * overlap the ring. In the factory, two neighbours at scales 1.2 and 0.75 have outer radii of
 * 105.6 and 66. Their centres are about 170 apart, so the teeth just touch; move or rescale them
 * together.
 */
const cog = (colour: string) => [
  ring(0, 0, 52, colour, 36),
  around(10, () => rect(-13, -88, 26, 26, colour, 5)),
  disc(0, 0, 14, colour),
];
/**
 * The origin is at the top, not the foot. The heights already reach the floor, with the base
 * running from 610 to 654, so the pillar has to be placed at y 0 and at full scale.
 */
const ice_pillar = [
  rect(-36, 0, 72, 640, '#DDF3FF'),
  rect(10, 0, 26, 640, '#BFE3FA'),
  block(rect(-52, 610, 104, 44, '#EEF9FF', 8)),
];
/**
 * The seed varies both the trace and the button colours, so panels side by side differ. The seven
 * points run from x -88 to -4, inside the screen's -96 to 4.
 */
const instruments = (seed: number) => [
  rect(-110, -46, 220, 92, '#4A5590', 12),
  rect(-96, -32, 100, 64, '#27305E', 6),
  line(through(times(7, (i) => [i * 14 - 88, 40 * noise(i, seed) - 20])), '#7FF0D0', 4),
  grid(3, 2, (column, level) => disc(30 + column * 28, level * 32 - 16, 9, cycle(PASTELS, column + level * 2 + seed))),
];

/**
 * Titles hold the English name, then the Chinese in simplified and traditional script, or just
 * once where both are the same. In the dungeon, x 0 is falsy and gets the stairs, each step 28
 * narrower and darker, while the side arches get bars. The cockpit cuts three windows out of its
 * hull, so the stars and planets must be painted before it. On the factory belt every third item
 * is a robot; the others pick goods by i >> 1, so items 4 and 5 are both gears.
 */
export const GAME_HALLS = [
  still('Dungeon|地下城', [
    band(0, 900, '#4C4675'),
    masonry('#615A8F'),
    [-540, 0, 540].map((x) =>
      at(x, FLOOR, [
        arch(0, 0, 270, 350, '#857DB0'),
        arch(0, 0, 214, 322, '#2C2650'),
        x
          ? line('M-70 0V-290M-24 0V-316M24 0V-316M70 0V-290M-104 -90H104M-104 -200H104', '#6B6494', 9)
          : times(4, (i) => rect(i * 14 - 96, -26 - i * 26, 192 - i * 28, 26, mix('#6B6494', '#2C2650', i / 4))),
      ]),
    ),
    place(torch, [-230, 390], [230, 390]),
    place(banner('#C25A78'), [-250, 50, 0.9], [250, 50, 0.9]),
    chequered('#8F88B5', '#9891BD'),
    place(rock('#736C9E'), [-700, 690, 0.8], [340, 670, 0.5]),
  ]),
  still('Crystal cave|水晶洞穴', [
    band(0, 900, '#3A2F73'),
    ['#443885', '#504399', '#6152AD'].map((colour, i) => oval(0, 500, 740 - i * 210, 500 - i * 140, colour)),
    stalactites('#4A3D8C', 300, 13),
    stalactites('#2D245E', 190, 19),
    place(mountain('#4A3D8C'), [-560, 660, 0.7], [520, 660, 0.75]),
    hill(630, '#6C5CB0', 20, 4),
    [-220, 240, -600, 560].map((x) => glow(x, 600, 150, '#9FF0F5', 0.06)),
    place(crystal('#6FD9EB'), [-220, 690, 1.7], [560, 690, 2], [90, 660, 0.6]),
    place(crystal('#F294D6'), [240, 690, 1.3], [-600, 690, 1.8], [-400, 680, 0.8]),
    hill(680, '#9485CC'),
    hill(820, '#8273BF', 14, 3),
    pebbles(730, '#8273BF'),
    scatter(12, 300, 560, () => twinkle(0, 0, 9, '#BFF5FA')),
  ]),
  still('Ice palace|冰雪宫殿|冰雪宮殿', [
    band(0, 900, '#A9D6F7'),
    [-520, 520].map((x) =>
      at(x, 560, [
        arch(0, 0, 220, 380, '#DDF3FF'),
        arch(0, -12, 192, 354, '#7FAEEB'),
        at(0, -12, pine('#A9D6F7', WHITE), 1.2),
      ]),
    ),
    arch(0, FLOOR, 400, 520, '#DDF3FF'),
    arch(0, FLOOR, 364, 502, '#8FBDF2'),
    at(
      0,
      300,
      around(6, () => line('M0 0V-110M-26 -92L0 -66L26 -92M-18 -52L0 -34L18 -52', '#EEF9FF', 9)),
    ),
    at(0, 600, crystal('#C9E9FF'), 1.4),
    rect(-130, 584, 260, 26, '#EEF9FF', 6),
    rect(-170, 606, 340, 26, '#DDF3FF', 6),
    chequered('#D3EBFC'),
    place(ice_pillar, [-270, 0], [270, 0], [-740, 0], [740, 0]),
    stalactites('#EEF9FF', 120, 36),
    scatter(9, 680, 870, () => twinkle(0, 0, 13, WHITE)),
  ]),
  still('Robot factory|机器人工厂|機器人工廠', [
    band(0, 900, '#A9C4D9'),
    squares(0, 700, 160, '#9DB9D1', 4),
    place(cog('#8CA9C7'), [-170, 300, 1.2], [-24, 388, 0.75, 14], [560, 290, 1.3], [-620, 400, 0.9]),
    line('M-800 70H800', '#6F8AB3', 30),
    line('M-420 70V200Q-420 230 -450 230H-520V660M380 70V660', '#7FC7C2', 26),
    place(rect(-20, -9, 40, 18, '#5FA9AD', 4), [380, 250], [380, 470], [-520, 340]),
    at(180, 70, [
      line('M0 0L60 130L-10 250', '#FFC46B', 26),
      place(disc(0, 0, 21, '#6F7FA8'), [0, 0], [60, 130], [-10, 250]),
      line('M-42 316Q-62 268 -10 260Q42 268 22 316', '#6F7FA8', 12),
    ]),
    band(660, 900, '#C9D3E6'),
    row(8, (x, i) => [
      rect(x - 9, 600, 18, 66, '#6F7FA8'),
      i % 3 ? prop(cycle(['package', 'battery', 'gear'], i >> 1), x, 566, 76) : prop('robot', x, 566, 84),
    ]),
    band(566, 608, '#5C6894'),
    row(32, (x) => disc(x, 587, 13, '#A9B6D4')),
    band(850, 880, '#FFD98F'),
    row(20, (x) => shape(`M${x - 30} 880l24 -30h34l-24 30Z`, '#8A94B8')),
  ]),
  still('Spaceship cockpit|飞船驾驶舱|太空船駕駛艙', [
    band(0, 900, '#221E52'),
    stars(520, 60),
    at(120, 290, ringed_planet('#F7A98F', '#FFE0B0'), 0.9),
    at(-560, 330, planet('#7FC7EB'), 0.6),
    at(-170, 190, planet('#B596F0'), 0.25),
    without(
      without(without(band(0, 900, '#B5BFE0'), rect(-280, 80, 560, 400, '', 90)), rect(-760, 120, 430, 360, '', 70)),
      rect(330, 120, 430, 360, '', 70),
    ),
    band(0, 40, '#949FCC'),
    row(16, (x) => rect(x - 24, 14, 48, 10, '#A9F5E8', 5)),
    band(510, FLOOR, '#7F8ABD'),
    [-600, -300, 0, 300, 600].map((x, i) => at(x * 0.9, 568, instruments(i))),
    chequered('#CDD4ED', '#D6DCF2'),
    line(oval(0, 770, 230, 56, '').d, '#A9E8EB', 8),
  ]),
];
