/*
 * Assembles the town backgrounds, from streets and parks to a stage, a market, a farm, a station
 * and a festival. The pieces at the top are drawn around their own origin, mostly standing on y =
 * 0, and the scenes combine them with shared buildings, plants and landscape layers. Order matters
 * in each scene: sky first, then skyline and hills, then objects and ground. A ground band painted
 * after an object trims its foot, while one painted before it lets the object stand in front.
 */
import { still } from '../artwork.ts';
import { SLATE, tint, WHITE } from '../drawing/colours.ts';
import { lettering } from '../drawing/lettering.ts';
import {
  arch,
  around,
  at,
  both_sides,
  cycle,
  disc,
  fade,
  line,
  oval,
  polar,
  rect,
  ring,
  shape,
  soft,
  star,
  times,
  turn,
} from '../drawing/shapes.ts';
import {
  awning,
  chinese_gate,
  eaves,
  fence,
  garland,
  LAMPLIGHT,
  lantern,
  pane,
  road,
  shop,
  skyline,
  street_lamp,
} from './parts/buildings.ts';
import { chequered, pendant, planks, room, squares, WOOD, wall_clock } from './parts/interiors.ts';
import {
  cloud,
  clouds,
  day_sky,
  glow,
  hill,
  humps,
  moon,
  mountain,
  night_sky,
  sky,
  stars,
  sun,
} from './parts/landscape.ts';
import { band, block, PASTELS, place, prop, row, scatter } from './parts/layout.ts';
import { BARK, bush, flowers, tree, tufts } from './parts/plants.ts';

/**
 * The first name fills the lowest shelf. Goods stand at -36, -128 and -220, five to a shelf at
 * steps of 54, and each board is painted after them and overlaps their feet by 2. Three shelves
 * fit: a fourth would put its goods at -312 with their centres at -334, above the top of the back
 * panel at -330.
 */
const stall = (goods: string[], colour: string) => [
  rect(-150, -330, 300, 330, '#FFFCF5', 8),
  goods.map((name, level) => [
    times(5, (i) => prop(name, i * 54 - 108, -36 - level * 92, 50)),
    rect(-150, -38 - level * 92, 300, 16, colour),
  ]),
  at(0, -360, awning(156, colour)),
];

/**
 * The origin is the hub, and the legs end 330 below it, so the park places the wheel at 310 to set
 * its feet on the ground at 640. The cabins use polar with at instead of around, which moves them
 * along the rim without turning them, so they hang upright. Ten cabins share five colours, so
 * opposite ones match.
 */
const big_wheel = [
  ring(0, 0, 200, WHITE, 9),
  ring(0, 0, 120, WHITE, 5),
  around(10, () => line('M0 0V-200', WHITE, 5)),
  line('M-110 330L0 0L110 330', '#A99AE0', 15),
  disc(0, 0, 24, '#FFD27D'),
  times(10, (i) =>
    at(...polar(i * 36, 200), [
      block(rect(-28, 0, 56, 54, cycle(PASTELS, i), 18), 7),
      rect(-19, 10, 38, 17, '#FFF8EE', 6),
    ]),
  ),
];
/**
 * The red stripes leave out the middle, where the entrance is. Roof and wall do not touch: the
 * roof ends at -140 and the wall starts at -130, and the awning painted last covers the gap.
 */
const big_top = [
  rect(-140, -130, 280, 130, '#FFF8EE'),
  [-140, -84, 56, 112].map((x) => rect(x, -130, 28, 130, '#F7958F')),
  shape('M-44 0L0 -110L44 0Z', '#8A6BB8'),
  shape('M-160 -140Q-50 -190 0 -270Q50 -190 160 -140Z', '#F7958F'),
  shape('M-54 -140L0 -270L54 -140Z', '#FFF8EE'),
  at(0, -142, awning(160, '#FFD27D', 10)),
];

/**
 * The chute comes last so that it passes in front of the platform, where it begins. Its centre
 * line ends at -10 and it is 22 wide, so its lower side lands on the ground.
 */
const slide = [
  line('M-90 0V-230M0 0V-230M-90 -40H0M-90 -80H0', '#8CB5F0', 11),
  rect(-98, -134, 106, 16, '#8CB5F0', 5),
  soft(shape('M-110 -226L-45 -290L20 -226Z', '#F7958F'), 5),
  line('M6 -128C80 -128 80 -10 180 -10', '#FFCB66', 22),
];
/**
 * The top bar is painted after the ropes and hides their ends. The seat reaches 6 past the ropes
 * on both sides, so moving the ropes means widening it.
 */
const swing = [
  line('M-120 0L-90 -220L-60 0M120 0L90 -220L60 0', '#B596F0', 11),
  line('M-26 -220V-60M26 -220V-60', '#FFF8EE', 4),
  line('M-100 -220H100', '#9A7FDB', 14),
  line('M-32 -58H32', '#F7958F', 12),
];
/**
 * The upper two slats form the back and the one at -42 the seat, set apart by a wider gap of 12
 * instead of 6.
 */
const bench = [line('M-64 0V-90M64 0V-90', SLATE, 8), [-92, -70, -42].map((y) => rect(-84, y, 168, 16, WOOD, 5))];

/**
 * The thick roof line runs just outside the wall outline and repeats its bends, so both need the
 * same change if the roof is reshaped. The door frame and its crossed braces are drawn as one
 * line.
 */
const barn = [
  shape('M-140 0V-170L-90 -260L0 -300L90 -260L140 -170V0Z', '#EE7F73'),
  line('M-152 -160L-96 -264L0 -308L96 -264L152 -160', '#8A6B85', 18),
  rect(-66, -134, 132, 134, '#D9665F'),
  line('M-66 0V-134H66V0L-66 -134M-66 0L66 -134', '#FFF3E6', 8),
  pane(0, -234, 44, 44),
];
/**
 * Each sail lies on one side of its arm, and turning the same piece four times keeps that side the
 * same all round. The scale of 1 is given only to reach the angle, which tilts the whole cross by
 * 28 degrees. The arms are 150 long from a hub at -230, so they stay clear of the ground at any
 * tilt.
 */
const windmill = [
  shape('M-56 0L-32 -240H32L56 0Z', '#FFF3E0'),
  soft(shape('M-40 -240L0 -290L40 -240Z', '#EE7F73'), 4),
  arch(0, 0, 36, 62, BARK),
  at(
    0,
    -230,
    [around(4, () => [rect(2, -150, 36, 116, WHITE, 4), line('M0 0V-150', BARK, 7)]), disc(0, 0, 11, BARK)],
    1,
    28,
  ),
];

/**
 * The nose points right and the flat rear lies at -760. The station places the train at -40, which
 * puts the rear exactly on the left edge at -800; further right, the cut end would show. Of the
 * nine openings, numbers 3 and 7 are tall doors at -436 and -44, and the others are windows.
 */
const train = [
  shape('M-760 -10V-190H120C230 -190 300 -110 380 -56Q400 -10 340 -10Z', '#FAFBFF'),
  shape('M-760 -70H358L380 -56Q386 -50 384 -46H-760Z', '#6FA9F0'),
  shape('M170 -160Q230 -150 280 -110H170Z', '#5C6BA3'),
  times(9, (i) =>
    i % 4 === 3 ? rect(i * 98 - 730, -164, 64, 150, '#CFDBF2', 10) : rect(i * 98 - 730, -156, 70, 52, '#8FB5E3', 14),
  ),
];

/**
 * Twelve rays stand 30 degrees apart. Turning the ring of dots by 15 places each dot midway
 * between two rays and, at 80, beyond their ends at 66.
 */
const firework = (colour: string) => [
  around(12, () => line('M0 -34V-66', colour, 5)),
  turn(
    15,
    around(12, () => disc(0, -80, 4, tint(colour))),
  ),
];
/**
 * Only the right window and red strip are given, and mirroring adds the left ones. The eaves come
 * last so that they cover the top edge of the wall.
 */
const old_house = [
  rect(-150, -190, 300, 190, '#8F6B9E'),
  both_sides([pane(92, -140, 56, 64, LAMPLIGHT), rect(38, -130, 14, 96, '#F2635A')]),
  rect(-30, -136, 60, 136, '#5E4478'),
  at(0, -184, eaves(160, '#4A4685')),
];

/**
 * Describes the right-hand curtain only. The stage shifts it by 230 and mirrors it, so the opening
 * runs from -480 to 480 at the top and widens to 560 on either side at the foot. The cloth extends
 * to 1030 after the shift, well past the edge, so no gap appears there.
 */
const curtain = [
  shape('M250 0H800V660H330Q350 520 320 430Q250 250 250 0Z', '#D9546B'),
  line('M310 0Q310 260 370 430Q400 520 390 650M440 0Q440 300 470 650M570 0V650M690 0V650', '#C2445E', 14),
];

/**
 * Several numbers in these scenes belong together. The roller coaster posts take their tops from a
 * list at steps of 56, matched to the track by hand: the third stands at -648 with its top at 300,
 * where the track runs at about 298, so a new track needs a new list. The night street puts each
 * glow 230 above the foot of its lamp, and before it, so the lamp stays crisp. On the farm the
 * grass begins at 642 and is painted after the barn at 650, which sinks the barn 8 into it.
 */
export const TOWN = [
  still('Town street|小镇街道|小鎮街道', [
    day_sky(),
    clouds(),
    skyline(600, '#C9E3F2', '#DDF0F9', 380),
    at(-145, 640, shop('#FFE6C4', '#F7958A', 'shortcake', 390)),
    at(145, 640, shop('#D9F0E3', '#6FC2B0', 'books', 310)),
    at(-620, 640, shop('#E6DDFA', '#A98FE0', 'teddy-bear', 310)),
    at(620, 640, shop('#FFF3C9', '#8CB5F0', 'bouquet', 390)),
    place(tree('#72C78F'), [-385, 645], [385, 645]),
    road(640, '#A5AAC7', '#EDE6E3'),
    place(street_lamp('#7F88B0'), [0, 680], [-760, 680], [760, 680]),
  ]),
  still('City at night|城市夜景', [
    night_sky(),
    moon(-170, 150, 0.75),
    at(120, 600, [
      line('M0 0V-470', '#6B5FAD', 10),
      line('M-40 0L0 -200L40 0', '#6B5FAD', 16),
      disc(0, -210, 40, '#C28AD6'),
      disc(0, -350, 26, '#C28AD6'),
    ]),
    skyline(600, '#4F468F', '#7F73BD', 330, 16),
    skyline(660, '#38316E', LAMPLIGHT, 270, 11),
    road(660, '#625C94', '#8F88BD'),
    [-600, -220, 220, 600].map((x) => [glow(x, 470, 80, LAMPLIGHT, 0.1), at(x, 700, street_lamp('#B0A9DB'))]),
  ]),
  still('Playground|公园游乐场|公園遊樂場', [
    day_sky(),
    clouds(),
    skyline(560, '#CDE6F2', '#E0F2F9', 260),
    humps(540, '#A2D9A9'),
    place(tree('#72C78F'), [-660, 620, 1.4], [10, 600, 1.2], [660, 620, 1.3]),
    fence(615),
    band(610, 900, '#B5E39E'),
    oval(0, 730, 560, 105, '#FAE8BD'),
    at(-190, 690, slide),
    at(190, 680, swing, 0.95),
    at(-500, 660, bench),
    at(470, 700, [soft(shape('M-22 0L0 -40L22 0Z', '#8CB5F0')), line('M-110 -18L110 -66', '#F7958F', 13)]),
    flowers(860, 9),
  ]),
  still('Amusement park|游乐园|遊樂園', [
    sky('#9FB5F7', '#FFE3D6'),
    clouds('#FFF3F3'),
    line(
      [420, 320, 300, 340, 430, 480, 470, 450, 470].map((top, i) => `M${-760 + i * 56} 620V${top}`).join(''),
      '#D9CFF5',
      6,
    ),
    line(
      'M-800 620Q-790 520 -770 450C-750 380 -720 300 -650 298C-560 300 -560 480 -470 482S-380 400 -290 490S-230 600 -200 620',
      '#F794B8',
      13,
    ),
    humps(590, '#A9D9B8'),
    at(-30, 310, big_wheel),
    at(520, 650, big_top, 1.2),
    band(640, 900, '#FAE8D3'),
    squares(640, 900, 200, '#F2DBC2'),
    at(220, 680, [
      both_sides(line('M52 -60V-150', WHITE, 6)),
      block(rect(-64, -76, 128, 76, '#8FD9C9', 10)),
      prop('soft-ice-cream', 0, -76, 48),
      at(0, -180, awning(76, '#F794B8', 6)),
    ]),
    place(bush('#7FCB9A'), [-250, 660], [-520, 660, 0.8]),
  ]),
  still('Theater stage|舞台', [
    band(0, 900, '#3F3378'),
    stars(520, 40),
    humps(580, '#54469A', 12),
    planks('#D9A673', 620),
    both_sides(fade(0.13, shape('M190 60H230L110 760H-250Z', '#FFF3C9'))),
    fade(0.3, oval(0, 745, 260, 62, '#FFF3C9')),
    place(
      [line('M0 -300V0', '#8474B4', 2), soft(star(0, 0, 24, LAMPLIGHT), 3)],
      [-230, 250],
      [-110, 190, 0.7],
      [240, 290, 0.9],
      [-400, 210, 0.8],
      [390, 200],
    ),
    both_sides(at(230, 0, curtain)),
    row(8, (x) => [oval(x, 44, 112, 76, '#FFCB66'), oval(x, 36, 108, 74, '#E8667A')]),
    band(0, 30, '#C2445E'),
    band(850, 900, '#8A5A52'),
    row(12, (x) => [glow(x, 846, 34, LAMPLIGHT, 0.2), arch(x, 854, 34, 22, LAMPLIGHT)]),
  ]),
  still('Supermarket|超市', [
    room('#FFF0C9', chequered('#E3EEF2'), band(170, 200, '#8FD9B6')),
    place(pendant('#F7A98F'), [-500, -10], [-170, -10], [170, -10], [500, -10]),
    at(-160, 650, stall(['watermelon', 'banana', 'red-apple'], '#8FD39E'), 0.95),
    at(160, 650, stall(['bread', 'doughnut', 'glass-of-milk'], '#F7A98F'), 0.95),
    at(-500, 650, stall(['broccoli', 'carrot', 'tomato'], '#FFCB66'), 0.95),
    at(500, 650, stall(['canned-food', 'beverage-box', 'honey-pot'], '#8CC6F5'), 0.95),
    prop('shopping-cart', 700, 720, 140),
  ]),
  still('Farm|农场|農場', [
    day_sky(),
    sun(190, 130),
    place(cloud(), [-560, 140, 1.3], [-170, 170], [560, 200]),
    hill(490, '#C4E6A9', 30, 3),
    at(210, 560, windmill, 0.85),
    hill(545, '#F5DF94', 16),
    scatter(30, 575, 610, () => line('M0 0v-18M-6 -20l6 8l6 -8', '#E0BF66', 3)),
    place(tree('#72C78F'), [-600, 630, 1.2], [640, 630]),
    at(-330, 640, [arch(0, 0, 100, 290, '#CFD9EB'), line('M-48 -80h96M-48 -160h96M-48 -236h96', '#B5C2DB', 5)]),
    fence(645),
    at(-130, 650, barn),
    band(642, 900, '#B5E094'),
    place(
      [block(disc(0, -40, 44, '#F7D67F')), ring(0, -42, 24, '#E0B85C', 4), ring(0, -42, 8, '#E0B85C', 4)],
      [430, 700],
      [520, 690, 0.8],
    ),
    hill(790, '#EBD3A5', 10),
    tufts(690, '#9ACF7F'),
  ]),
  still('Train station|火车站|火車站', [
    day_sky(),
    place(cloud(), [-420, 240], [200, 290, 0.8], [620, 220, 1.1]),
    place(mountain('#B5D9E0'), [-300, 560, 0.8], [420, 560, 0.9]),
    humps(540, '#A2D9A9'),
    band(600, 660, '#A5A3BD'),
    at(-40, 640, train),
    band(640, 900, '#E6E3EE'),
    band(662, 682, '#FFD97F'),
    squares(700, 900, 100, '#DAD6E6'),
    [-560, 560].map((x) => line(`M${x} 700V80M${x - 80} 90L${x} 190L${x + 80} 90`, '#6FA9A9', 18)),
    band(0, 70, '#6FA9A9'),
    at(0, 66, awning(800, '#8FCFC7', 32)),
    line('M-160 110V170M110 110V160M210 110V160', SLATE, 5),
    at(-160, 200, wall_clock('#6FA9A9')),
    at(160, 190, [
      rect(-80, -36, 160, 72, '#5C7FCF', 10),
      at(-36, 0, lettering('1', WHITE)),
      line('M4 0H52M36 -16L52 0L36 16', WHITE, 8),
    ]),
    at(680, 740, bench),
    prop('luggage', -660, 750, 90),
  ]),
  still('Chinese New Year|春节庙会|春節廟會', [
    night_sky(),
    place(firework('#FFB8D0'), [-190, 250], [600, 270, 1.1]),
    place(firework(LAMPLIGHT), [200, 230, 0.8], [-560, 260, 1.2]),
    place(old_house, [-620, 650], [620, 650], [-350, 640, 0.75], [350, 640, 0.75]),
    glow(0, 580, 200, LAMPLIGHT, 0.08),
    at(0, 660, chinese_gate('#E8605C', '#4FA39E')),
    place(lantern, [-130, 500, 0.7], [130, 500, 0.7]),
    band(650, 900, '#C9A5B8'),
    squares(650, 900, 100, '#BD97AD'),
    garland(10, '#FFD27D', 3, () => at(0, 0, lantern, 0.85)),
  ]),
];
