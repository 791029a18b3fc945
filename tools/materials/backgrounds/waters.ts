import { still } from '../artwork.ts';
import { SLATE, tint, WHITE } from '../drawing/colours.ts';
import {
  arch,
  at,
  both_sides,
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
} from '../drawing/shapes.ts';
import { castle, eaves, LAMPLIGHT } from './parts/buildings.ts';
import {
  birds,
  cloud,
  clouds,
  day_sky,
  glow,
  hill,
  humps,
  mountain,
  pebbles,
  ripples,
  rock,
  sky,
  stars,
  sun,
  sunbeams,
  water,
  wave,
} from './parts/landscape.ts';
import { band, block, place, prop, scatter } from './parts/layout.ts';
import { bush, coral, flowers, palm, pine, seaweed, tree } from './parts/plants.ts';

const parasol = turn(10, [
  line('M0 0V-200', WHITE, 7),
  shape('M-120 -160C-100 -250 100 -250 120 -160Z', '#F7958A'),
  shape('M-44 -160Q-36 -220 0 -228Q36 -220 44 -160Z', '#FFF8EE'),
]);
const bubbles = (bottom: number) => scatter(18, 60, bottom, () => fade(0.45, ring(0, 0, 9, WHITE, 2.5)));
const shoal = (colour: string) =>
  place(
    shape('M22 0Q2 -18 -16 -3L-28 -11V11L-16 3Q2 18 22 0Z', colour),
    [0, 0],
    [-52, -28, 0.8],
    [-60, 26, 0.9],
    [-112, 0, 0.75],
    [-130, 46, 0.6],
  );

const wreck = [
  line('M10 -100V-380M-90 -320H110M-130 -120V-250', '#3F5C94', 14),
  shape('M-80 -314H100Q116 -240 96 -190L60 -220L30 -180L-10 -226L-70 -196Q-56 -260 -80 -314Z', '#5F85B8'),
  shape('M-250 -170H-150V-120H170L280 -160Q240 0 150 20H-190Q-246 -50 -250 -170Z', '#47639E'),
  line('M-230 -84H236M-212 -36H204', '#3F5890', 4),
  [-110, -20, 70].map((x) => [disc(x, -62, 19, '#6F94C2'), disc(x, -62, 12, '#263B70')]),
];

const lighthouse = [
  both_sides(fade(0.25, shape('M0 -300L330 -360V-240Z', '#FFF6CF'))),
  shape('M-52 0L-32 -270H32L52 0Z', '#FFF8F0'),
  shape('M-47 -60L-43 -120H43L47 -60ZM-39 -170L-35 -226H35L39 -170Z', '#F2807A'),
  arch(0, 0, 28, 44, SLATE),
  rect(-24, -324, 48, 50, LAMPLIGHT),
  rect(-46, -280, 92, 14, SLATE, 5),
  soft(shape('M-34 -324L0 -356L34 -324Z', '#F2807A')),
];

const lily_pad = block(shape('M0 0L62 -14C30 -34 -70 -28 -72 0C-70 30 60 32 72 2Z', '#6FC791'), 6);
const lotus = [-62, 62, -30, 30, 0].map((angle, i) =>
  turn(angle, shape('M0 0Q-28 -34 0 -66Q28 -34 0 0Z', tint('#F78FB5', i * 0.1))),
);
const reeds = [-12, 2, 14].map((angle, i) =>
  turn(angle, [line(`M0 0V${-190 + i * 24}`, '#6FB57F', 5), line(`M0 ${-176 + i * 24}v40`, '#B5835E', 14)]),
);
const pavilion = [
  both_sides(rect(62, -140, 15, 140, '#E8857A')),
  line('M-70 -40H70', '#E8857A', 7),
  rect(-104, -12, 208, 22, '#E3E0EB', 5),
  at(0, -134, eaves(92, '#6F9EAD')),
  disc(0, -222, 11, '#FFD27D'),
];

const cliff = [
  shape('M70 250Q90 200 200 190Q480 130 800 180V700H50Q90 500 70 250Z', '#A9A5BF'),
  line('M130 310h90M420 270h120', '#9894B0', 12),
  soft(shape('M170 420Q480 340 810 380V700H130Z', '#BDB8D1'), 10),
  line('M172 414Q480 336 800 376', '#A2DB9A', 28),
  at(480, 364, bush('#6FC28A'), 0.7),
  soft(shape('M380 540Q600 490 810 520V700H350Z', '#CFC9DE'), 10),
  line('M380 534Q600 486 800 514', '#B5E39E', 24),
  line('M92 236Q110 204 200 194Q480 134 800 184', '#8FD38F', 44),
];
const igloo = [
  shape('M-130 0C-130 -170 130 -170 130 0Z', '#F0F7FF'),
  line('M-120 -44H120M-92 -88H92M-60 -44V0M-20 -88v44M50 -88v44M-70 -88v44M14 -124v36', '#C4DBF5', 4),
  arch(50, 0, 92, 84, '#DDEBFC'),
  arch(50, 0, 58, 64, LAMPLIGHT),
];

export const WATERS = [
  still('Beach|海滩|海灘', [
    day_sky(440),
    sun(150, 130),
    place(cloud(), [-560, 140, 1.3], [-110, 220, 0.8], [560, 220]),
    oval(480, 436, 170, 40, '#9AD6B8'),
    water(430, '#5FCBE3', 540),
    hill(560, '#94E3E8', 10, 4),
    hill(612, WHITE, 14, 4),
    hill(632, '#FCEBBD', 14, 4),
    place(palm(), [-270, 720, 1.25], [-680, 740, 1.1], [620, 740, 1.3]),
    shape('M130 720H280L310 764H110Z', '#9FCFF5'),
    at(210, 730, parasol, 0.9),
    at(-480, 760, castle('#F2D399', '#E8BF7F'), 0.3),
    prop('spiral-shell', 420, 840, 44),
    at(-200, 840, soft(star(0, 0, 20, '#FFAD94')), 1, 20),
    pebbles(780, '#F5DFA9'),
  ]),
  still('Coral reef under the sea|海底珊瑚礁', [
    sky('#7FDFEB', '#3F9FDB', 760),
    sunbeams(WHITE),
    at(200, 260, shoal('#4FB0DB')),
    at(-480, 360, shoal('#3F9FD3'), 1.2),
    humps(700, '#3F94CF', 11),
    place(seaweed('#3FADB8'), [-90, 730, 0.9], [420, 730, 1.2], [-700, 730, 1.2]),
    hill(740, '#F2E3B8', 14, 3),
    place(seaweed('#5FCF9E'), [-280, 790, 1.5], [660, 800, 1.7]),
    place(rock('#8F9AD6'), [270, 790, 1.3], [-560, 800, 1.6]),
    place(coral('#FF9AAD'), [240, 740, 1.1], [-600, 740, 1.2]),
    place(coral('#FFC27F'), [-190, 790, 0.7], [520, 790]),
    at(-430, 800, coral('#C9A5F5'), 0.8),
    pebbles(820, '#E3CF9E'),
    bubbles(640),
  ]),
  still('Deep sea shipwreck|深海沉船', [
    sky('#2F7FB8', '#1F3570', 760),
    sunbeams('#9FE3F5', 600),
    at(-460, 230, shoal('#4F94C7')),
    place(mountain('#263F7D'), [-540, 760, 0.85], [540, 760]),
    at(20, 720, wreck, 1, -9),
    hill(730, '#5F7FB5', 16, 3),
    hill(830, '#6F8FBF'),
    place(seaweed('#3F9E9E'), [-290, 790, 1.2], [460, 780, 1.5], [-660, 800, 1.6]),
    place(coral('#B58AE0'), [270, 790, 0.7], [-480, 790, 0.9]),
    prop('amphora', 640, 810, 90),
    glow(170, 780, 60, LAMPLIGHT),
    place(oval(0, 0, 12, 6, LAMPLIGHT), [160, 786], [182, 782], [170, 774], [136, 792]),
    bubbles(660),
  ]),
  still('Sea and lighthouse|大海和灯塔|大海和燈塔', [
    sky('#9AAFF0', '#FFDFC4', 520),
    sun(-150, 490, 80, '#FFF0BD'),
    clouds('#FFEDE8'),
    at(-230, 270, birds(WHITE)),
    band(500, 900, '#7FBDEB'),
    times(4, (i) => rect(-230 + i * 16, 514 + i * 18, 160 - i * 32, 6, '#FFEBC9', 3)),
    at(190, 480, lighthouse, 0.9),
    place(rock('#9A94B8'), [190, 590, 2.1], [310, 590, 1.1], [-580, 580, 1.2]),
    hill(590, '#6FB3E8', 10, 8),
    hill(690, '#5FA8E3', 13, 7),
    hill(800, '#529CDB', 16, 6),
    ripples(630, 870, '#A5D6F5'),
  ]),
  still('Lotus pond|荷花池塘', [
    sky('#BFE8F2', '#F7FAE6', 460),
    clouds(),
    place(mountain('#BFE0D6'), [-360, 460, 0.7], [60, 460, 0.6], [500, 460, 0.8]),
    humps(440, '#A2D6A9', 22),
    place(tree('#8FD39A'), [-560, 470, 1.1], [420, 470], [-170, 470, 0.8]),
    water(470, '#9ADDE0'),
    at(150, 474, pavilion),
    place(
      lily_pad,
      [-200, 590, 0.8],
      [-480, 640],
      [440, 600, 0.9],
      [-230, 830, 1.4],
      [240, 790, 1.2],
      [600, 820, 1.6],
      [-620, 830, 1.3],
    ),
    place(lotus, [-214, 588, 0.7], [250, 786], [-490, 636, 0.9], [450, 596, 0.7]),
    place(reeds, [-730, 910, 1.5], [730, 700], [400, 910]),
  ]),
  still('Waterfall|瀑布', [
    day_sky(),
    place(cloud(), [-120, 80, 0.9], [480, 60]),
    humps(240, '#A9DBB0', 14),
    rect(-110, 220, 220, 480, '#9FE0F7'),
    times(7, (i) => line(`M${i * 22 - 66} ${250 + 200 * noise(i)}v${90 + 100 * noise(i, 2)}`, '#E0F7FF', 7)),
    both_sides(cliff),
    place(pine('#5FB58F'), [-250, 190, 0.7], [-560, 160, 0.65], [330, 170, 0.6], [640, 160, 0.7]),
    water(640, '#7FD0EE', 740),
    times(7, (i) => disc(i * 40 - 120, 640 - 12 * (i % 2), 30, '#F5FCFF')),
    place(bush('#6FC28A'), [-270, 655], [300, 655, 1.1], [-600, 655, 1.3], [620, 655]),
    hill(760, '#B5E39E', 18),
    place(rock('#B5B3CC'), [-250, 790, 0.7], [500, 790]),
    flowers(840, 9),
  ]),
  still('Northern lights|北极光|北極光', [
    sky('#1F2A5E', '#3F6BA5'),
    stars(480),
    ['#6FF0C2', '#7FD9F5', '#C29AF5'].map((colour, i) =>
      [110, 64, 22].map((width) => fade(0.16, line(wave(300 - i * 86 - width / 2, 70, 2, i * 40), colour, width))),
    ),
    place(mountain('#8FB5E3', '#E3F0FF'), [-480, 590, 0.7], [-160, 590, 0.5], [520, 590, 0.8]),
    water(585, '#3F73B0', 650),
    place(block(rect(-60, -10, 120, 22, '#DDEBFC', 10), 7), [-200, 622], [420, 630, 0.7], [-600, 630, 1.2]),
    hill(675, '#D3E3FA', 14, 3),
    at(170, 710, igloo, 0.95),
    hill(810, '#C2D6F5', 16),
  ]),
];
