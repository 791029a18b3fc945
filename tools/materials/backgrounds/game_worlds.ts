/*
 * Paints outdoor game scenes in layers, from the sky through distant hills and the main subject to
 * the ground in front. The order of each list is the depth order: hills and ground come late on
 * purpose, since they hide the feet of what was placed before them. The motifs defined first are
 * drawn around their own origin, usually with the foot at y 0 and the height going negative, then
 * moved and scaled into a scene. Those that need different colours or contents are functions, and
 * the rest are plain constants shared by every placement.
 */
import { still } from '../artwork.ts';
import { tint, WHITE } from '../drawing/colours.ts';
import { joined } from '../drawing/shading.ts';
import {
  arch,
  at,
  both_sides,
  cycle,
  type Drawing,
  disc,
  line,
  oval,
  rect,
  ring,
  shape,
  soft,
  stretch,
  times,
  turn,
} from '../drawing/shapes.ts';
import { castle, chinese_gate, eaves, fence, house, LAMPLIGHT, skyline, turret } from './parts/buildings.ts';
import { planks } from './parts/interiors.ts';
import {
  birds,
  cloud,
  clouds,
  day_sky,
  glow,
  hill,
  humps,
  level_ground,
  moon,
  mountain,
  night_sky,
  pebbles,
  ripples,
  rock,
  sky,
  stars,
  sun,
  volcano,
  water,
} from './parts/landscape.ts';
import { band, block, PASTELS, place, prop, row, scatter } from './parts/layout.ts';
import { bush, canopy, flower, mushroom, palm, pine, tall_trunk, tree, tufts } from './parts/plants.ts';

/**
 * The surface is at y 0, so whatever is passed as top should stand there. The grass slab is
 * painted last and spans -12 to 24, which hides the foot of the top and the straight upper edge of
 * the earth. Passing false gives a bare island, which the sky scene stretches to 2.6 times its
 * width as foreground.
 */
const floating_island = (top: Drawing) => [
  soft(shape('M-130 0H130L84 74L46 80L4 150L-44 88L-90 66Z', '#C9A08A'), 8),
  soft(shape('M60 0H130L84 74L46 80L4 150Z', '#B78D7D'), 8),
  top,
  block(rect(-146, -12, 292, 36, '#9ADB8A', 18)),
];

/**
 * The disc covers the upper end of the stick, which runs on 26 units behind it. The swirl is a
 * chain of half circles with radii 9, 20, 31 and 42, each starting where the last ended and so
 * winding outwards; a shorter arc of radius 48 ends it inside the disc's 66.
 */
const lollipop = (colour: string) => [
  line('M0 0V-170', WHITE, 12),
  disc(0, -210, 66, colour),
  line(
    'M0 -210a9 9 0 0 1 18 0a20 20 0 0 1 -40 0a31 31 0 0 1 62 0a42 42 0 0 1 -84 0a48 48 0 0 1 40 -48',
    tint(colour, 0.7),
    9,
  ),
];
/**
 * The stripes match the 24 wide stroke. On the straight part they are slanted from -12 to 12, one
 * every 36 units. On the hook, whose middle is at 36, -190 with radius 36, the stroke covers radii
 * 24 to 48, so the turned stripes span 24.5 to 47.5 and don't stick out. Changing the stroke width
 * means changing both sets.
 */
const candy_cane = [
  line('M0 0V-190a36 36 0 0 1 72 0', '#F77F8F', 24),
  times(5, (i) => shape(`M-12 ${-i * 36 - 6}l24 -12v-15l-24 12Z`, WHITE)),
  at(
    36,
    -190,
    [-50, 0, 50].map((angle) => turn(angle, rect(-7, -47.5, 14, 23, WHITE))),
  ),
];
/**
 * The cone's tip is 110 below the origin, so a hill painted afterwards has to bury it. The scoop
 * and its four drips are joined into one shape first, so that block treats them as a single
 * outline instead of five overlapping discs.
 */
const ice_cream = (colour: string) => [
  shape('M-96 -150L0 110L96 -150Z', '#F5CF9B'),
  line('M-70 -110L44 -20M-10 -130L64 -70M70 -110L-44 -20M10 -130L-64 -70', '#E8B97F', 5),
  block(joined(disc(0, -220, 96, colour), ...[-78, -26, 26, 78].map((x) => disc(x, -152, 32, ''))), 14),
  disc(0, -326, 19, '#F7707F'),
];

/**
 * Trunk and branches are five strokes in one path, each branch starting on or close to an earlier
 * stroke so that no gap shows. They share one width, which grows with the placement scale: 15
 * becomes 19.5 at 1.3.
 */
const bare_tree = line(
  'M0 0Q14 -110 -6 -200Q-10 -240 20 -270M4 -100Q60 -120 74 -190M54 -140Q90 -140 112 -160M-4 -170Q-60 -180 -72 -236M-46 -190L-96 -190',
  '#322A5C',
  15,
);
/**
 * The darker face is painted over the full triangle and shares its top and right corner. The
 * course lines stay on the light face: at height 62 that face runs from about -204 to 55, and the
 * line from -200 to 50. Changing the slope means recalculating them.
 */
const pyramid = [
  shape('M-260 0L0 -290L260 0Z', '#F5C983'),
  shape('M70 0L0 -290L260 0Z', '#E0A866'),
  line('M-200 -62H50M-146 -124H36M-90 -186H20', '#E8B672', 4),
];
/**
 * The sides taper from 60 wide at the foot to 40 at height 220, and all the carvings stay within
 * the narrower width.
 */
const obelisk = [
  shape('M-30 0L-20 -220L0 -252L20 -220L30 0Z', '#E8B672'),
  ring(0, -186, 8, '#C98F55', 4),
  line('M-9 -152l9 -9l9 9M-9 -126h18M0 -104v26M-9 -50q9 -14 18 0', '#C98F55', 4),
];
/**
 * The curve's control points are at 56, but the side itself bulges only to 47. At the hoops'
 * heights, a quarter of the way from each end, it is 44.75 wide on each side, which is why the
 * hoops stop at 44.
 */
const barrel = [
  block(shape('M-38 0Q-56 -52 -38 -104H38Q56 -52 38 0Z', '#B9825A')),
  line('M-44 -26H44M-44 -78H44', '#77698F', 7),
];

/**
 * Some details belong to a neighbour by coordinates alone: the door and window at x -170 in the
 * mushroom forest must move with the large mushroom there, and the pyramid's door with the middle
 * pyramid. The pagodas stack three storeys 96 apart at scales 1, 0.86 and 0.72. In the neon city
 * the floor lines spread from 70 apart at y 680 to 190 apart at 900, with the middle one (i = 12)
 * upright, and the cross lines sit 40, 58 and 76 apart, which together make the floor recede.
 */
export const GAME_WORLDS = [
  still('Grassland level|草原关卡|草原關卡', [
    day_sky(700),
    clouds(),
    place(mountain('#B5DCE8', '#F4FBFD'), [-460, 640], [60, 640, 1.2], [500, 640, 0.9]),
    hill(580, '#AEE0B8', 44, 4),
    place(tree('#8FD3A0', '#A9C79E'), [-640, 650, 0.6], [-60, 660, 0.55], [400, 650, 0.6]),
    hill(660, '#93D69A', 24, 3),
    place(tree('#62C283'), [-240, 745, 1.1], [620, 745, 1.25]),
    place(bush('#62C283'), [210, 745], [-520, 745, 1.1], [290, 745, 0.6]),
    level_ground(740, '#8FD65F', '#D9A571'),
  ]),
  still('Sky islands|天空之岛|天空之島', [
    sky('#7FC4F7', '#F3E6FF', 800),
    sun(-170, 120, 46),
    place(cloud(), [-620, 130, 1.2], [420, 110], [-30, 470, 0.8]),
    at(150, 320, floating_island(at(0, 0, castle('#FFF3E3', '#8FA8F0'), 0.45))),
    place(floating_island(at(-30, 0, tree('#7ACF9A'), 0.8)), [-210, 420, 0.55], [600, 400, 0.8]),
    at(-540, 360, floating_island(at(0, 0, house('#FFF3E3', '#F79C94'), 0.55)), 0.9),
    humps(720, '#E9E6FF', 11),
    humps(820, WHITE, 9),
    stretch(2.6, 1, at(0, 730, floating_island(false), 1.3)),
  ]),
  still('Candy land|糖果王国|糖果王國', [
    sky('#FFC4DD', '#FFF3E0'),
    clouds(),
    place(ice_cream('#B9EBD5'), [-480, 570, 0.9], [540, 580]),
    at(20, 570, ice_cream('#FFF8EE'), 1.05),
    hill(560, '#E2C6F7', 30, 4),
    place(lollipop('#8CC6F5'), [-220, 670], [690, 670, 0.8]),
    place(lollipop('#FFB066'), [240, 670, 0.8], [-680, 670, 0.9]),
    place(candy_cane, [-380, 690, 0.9], [370, 690]),
    hill(640, '#FFD3E2', 14, 3),
    row(10, (x, i) => block(arch(x, 745, 56, 46, cycle(PASTELS, i)), 6)),
    level_ground(740, '#FFF4EC', '#B9836A'),
  ]),
  still('Fairy-tale castle|童话城堡|童話城堡', [
    day_sky(),
    clouds(),
    place(mountain('#BFD3F0', WHITE), [-480, 600], [480, 600, 1.05]),
    humps(570, '#A2D8B0'),
    at(0, 620, castle('#F6EBF5', '#8C8FE0'), 1.1),
    hill(615, '#B2E09A', 5),
    shape('M-48 616H48Q70 760 240 900H-240Q-70 760 -48 616Z', '#F5E7C8'),
    place(pine('#63B88E'), [-390, 660], [-500, 690, 1.2], [420, 660, 0.9], [620, 700, 1.25]),
    place(bush('#7ACB8A'), [-150, 640, 0.7], [150, 640, 0.7], [-680, 720]),
    place(flower(WHITE), [-280, 800], [-560, 850], [270, 780], [500, 840]),
  ]),
  still('Volcano level|火山关卡|火山關卡', [
    sky('#4A2B5C', '#F0836B', 680),
    place(mountain('#8A4A6B'), [-500, 660], [500, 660, 0.95]),
    glow(0, 290, 190, '#FFB066', 0.1),
    at(0, 660, volcano('#6B3F66'), 1.25),
    hill(640, '#FF9558', 6, 6),
    ripples(665, 725, '#FFD27D'),
    place(rock('#5C3A60'), [-230, 700], [260, 690, 0.7], [-620, 700, 1.4], [560, 710, 1.2]),
    scatter(18, 100, 560, () => disc(0, 0, 4, '#FFC27D')),
    level_ground(740, '#9A7C9E', '#66507A'),
  ]),
  still('Haunted house|幽灵古堡|幽靈古堡', [
    night_sky(),
    moon(90, 230, 1.7),
    at(-220, 190, birds('#1F1A45'), 1.4),
    hill(590, '#463C7D', 30),
    at(0, 630, [
      at(-120, 0, turret('#3B3270', '#2A2456', 250, LAMPLIGHT), 1, -4),
      at(130, 0, turret('#3B3270', '#2A2456', 190, LAMPLIGHT), 1, 5),
      rect(-110, -190, 220, 190, '#453B80'),
      soft(shape('M-122 -190L-60 -280H60L122 -190Z', '#2A2456')),
      place(arch(0, 0, 32, 52, LAMPLIGHT), [-62, -104], [62, -104], [0, -212, 0.7]),
      arch(0, 0, 64, 104, '#2A2456'),
    ]),
    place(bare_tree, [-440, 670, 1.3], [540, 670, 1.5]),
    fence(660, '#54498F'),
    hill(650, '#7468AD', 8),
    hill(770, '#8478BA'),
    [-240, 230, -620, 660].map((x) => [glow(x, 660, 70, LAMPLIGHT, 0.08), prop('jack-o-lantern', x, 690)]),
    tufts(800, '#7468AD'),
  ]),
  still('Pirate ship|海盗船|海盜船', [
    day_sky(500),
    clouds(),
    place([oval(0, 0, 130, 30, '#F5E0AE'), at(-20, -14, palm(), 0.4)], [540, 484], [-560, 484, 0.7]),
    water(480, '#5FBDE8', 600),
    line('M0 0L-470 580M0 0L470 580M0 0L-400 580M0 0L400 580', '#B99674', 4),
    rect(-16, 0, 32, 680, '#A9744F'),
    block(shape('M-220 110H220Q262 250 226 380Q0 330 -226 380Q-262 250 -220 110Z', '#FFF6E6'), 18),
    line('M-240 108H240', '#A9744F', 16),
    at(0, 230, [
      line('M-62 -34L62 66M62 -34L-62 66', '#6B6194', 15),
      disc(0, -8, 50, '#FFF6E6'),
      disc(0, -8, 43, '#6B6194'),
      rect(-24, 16, 48, 34, '#6B6194', 9),
      both_sides(disc(17, -6, 11, '#FFF6E6')),
      line('M-8 38v12M8 38v12', '#FFF6E6', 4),
    ]),
    row(26, (x) => rect(x - 9, 580, 18, 80, '#B9825A')),
    band(566, 588, '#C9966B'),
    planks('#E8C296', 650),
    band(640, 656, '#A9744F'),
    rect(-22, 600, 44, 84, '#96664A', 8),
    place(barrel, [-250, 700], [560, 700], [650, 712], [-600, 706]),
  ]),
  still('Pyramids|金字塔', [
    sky('#7FCBEB', '#FFEFC9'),
    sun(-180, 170),
    place(pyramid, [-430, 600, 0.7], [330, 600, 0.75], [20, 620, 1.15]),
    arch(-30, 612, 54, 84, '#A9744F'),
    hill(605, '#F7DBA0', 14, 3),
    place(obelisk, [-250, 690], [500, 690]),
    place(palm(), [-660, 700], [640, 700, 0.9]),
    hill(680, '#FAE6B8', 14),
    hill(810, '#F7DDA8', 16),
    pebbles(730, '#EDCB8F'),
  ]),
  still('Mushroom forest|蘑菇森林', [
    sky('#2B4A73', '#6FC2BD'),
    place(tall_trunk('#3F7A94'), [-660, 660], [-330, 660, 0.8], [90, 660, 0.7], [420, 660], [700, 660, 0.7]),
    canopy('#28466B', 50),
    humps(610, '#4FA0A5'),
    place(mushroom('#B596F0', '#CFE6E8'), [-520, 680, 1.7], [220, 670, 1.25]),
    place(mushroom('#F7858F', '#E3EEE8'), [-170, 680, 2], [570, 680, 1.9]),
    arch(-170, 664, 44, 80, '#A9744F'),
    disc(-170, 530, 14, LAMPLIGHT),
    hill(665, '#8FD3B5'),
    hill(800, '#7FC7AD'),
    place(mushroom('#FFC46B'), [60, 690, 0.35], [290, 850, 0.4], [-660, 830, 0.5], [-380, 700, 0.35]),
    scatter(16, 150, 600, () => [glow(0, 0, 17, LAMPLIGHT), disc(0, 0, 4, LAMPLIGHT)]),
  ]),
  still('Heavenly palace|天宫|天宮', [
    sky('#A9B8F7', '#FFE9D6'),
    sun(0, 330, 210, '#FFF0D6'),
    place(cloud('#FFF3F3'), [-560, 130, 1.3], [220, 110], [-220, 170, 0.8]),
    at(420, 190, birds(WHITE), 1.4),
    place(
      [
        times(3, (i) =>
          at(
            0,
            -i * 96,
            [
              rect(-70, -100, 140, 100, '#F2958A'),
              arch(0, -10, 36, 56, LAMPLIGHT),
              at(0, -84, eaves(86, '#7FC7C2'), 0.9),
            ],
            1 - i * 0.14,
          ),
        ),
      ],
      [-540, 590],
      [560, 590, 0.85],
    ),
    humps(600, '#F7DFF0', 12),
    at(0, 660, chinese_gate('#EE7268', '#FFC95E'), 1.15),
    humps(700, '#FDF1F7', 14),
    humps(850, WHITE, 9),
    scatter(7, 730, 800, () => line('M-40 10H10a16 16 0 1 0 -16 -16a8 8 0 0 0 14 4', '#F0D6EB', 4)),
  ]),
  still('Neon city|霓虹都市', [
    sky('#231B52', '#B0509E', 680),
    stars(300, 26),
    disc(0, 380, 180, '#FF9E8F'),
    times(4, (i) => rect(-190, 370 + i * 42, 380, 6 + i * 3, '#8A4289')),
    skyline(680, '#4A3085', '#7F5CC2', 260, 18),
    skyline(700, '#31246B', '#6FE3E8', 190, 12),
    band(680, 900, '#3B2C7D'),
    line(
      times(25, (i) => `M${(i - 12) * 70} 680L${(i - 12) * 190} 900`).join('') +
        [706, 746, 804, 880].map((y) => `M-800 ${y}H800`).join(''),
      '#7A52C2',
      3,
    ),
    band(676, 684, '#FF8FD0'),
  ]),
];
