/*
 * Draws the objects of a game, such as prizes, hazards, doors and boards, and gathers them in one
 * list. Fixed pieces have a single drawing, others have named states, and a few loop over a phase
 * in degrees. Small helpers build the parts that several states share, so that the states line up
 * when a game switches between them.
 */
import { type Artwork, looping, states, still } from '../artwork.ts';
import {
  AMBER,
  BROWN,
  CREAM,
  GREEN,
  INK,
  LILAC,
  NAVY,
  PINK,
  PURPLE,
  RAINBOW,
  RED,
  SKY,
  SLATE,
  STEEL,
  shade,
  TAN,
  TEAL,
  tint,
  WHITE,
  YELLOW,
} from '../drawing/colours.ts';
import { joined, solid } from '../drawing/shading.ts';
import {
  arch,
  around,
  at,
  cos,
  cycle,
  disc,
  line,
  oval,
  polar,
  rect,
  shape,
  sin,
  soft,
  star,
  stretch,
  times,
  turn,
  twinkle,
} from '../drawing/shapes.ts';

/**
 * Used by both states of the chest and painted last in each, so it covers the lower edge of the
 * lid or of the open inside, and the coins that reach down behind it.
 */
const chest_box = [
  solid(rect(-58, -50, 116, 56, BROWN, 8), 6, [rect(-46, -60, 13, 80, AMBER), rect(33, -60, 13, 80, AMBER)]),
  rect(-61, -54, 122, 11, YELLOW, 4),
  solid(rect(-12, -52, 24, 28, YELLOW, 7), 3),
  line('M0 -42v7', INK, 5),
];
/**
 * Its lower corners, at x = -58 and 58 on y = -50, are the top corners of the box. The straps laid
 * on it in the closed state repeat the box's x positions, -46 and 33.
 */
const chest_lid = shape('M-58 -50C-60 -104 60 -104 58 -50Z', BROWN);

/**
 * The base stays put and the coil zigzags up in four equal steps. A height of 44 puts the bends at
 * y = -21, -32, -43 and -54; the red plate then covers -68 to -50 and hides the end of the wire.
 */
const spring = (height: number) => [
  line(`M-18 -10${times(4, (i) => `L${i % 2 ? -20 : 20} ${-10 - ((i + 1) * height) / 4}`).join('')}`, STEEL, 7),
  solid(rect(-36, -10, 72, 13, SLATE, 6), 4),
  solid(rect(-42, -24 - height, 84, 18, RED, 9), 5),
];

/** The places of a die's pips, numbered like the keys of a phone from 0. */
const PIPS = [[4], [2, 6], [2, 4, 6], [0, 2, 6, 8], [0, 2, 4, 6, 8], [0, 2, 3, 5, 6, 8]];

/**
 * Lamps are numbered from the top: 0 red, 1 yellow, 2 green. The states below are listed as red,
 * green, yellow, so their numbers run 0, 2, 1.
 */
const traffic_light = (lit: number) => [
  rect(-7, 60, 14, 70, SLATE, 4),
  solid(rect(-30, -76, 60, 152, NAVY, 22)),
  [RED, YELLOW, GREEN].map((colour, i) => disc(0, i * 44 - 46, 18, i === lit ? colour : shade(shade(NAVY)))),
];

/**
 * Sets the flag on a copy, so it can wrap the result of any builder. The pieces it wraps here are
 * drawn round a hub at (0, 0).
 */
const pinned = (artwork: Artwork): Artwork => ({ ...artwork, pinned: true });

/**
 * Loops must close without a jump: the saw blade turns by phase / 10, which is 36 degrees in a
 * full loop, exactly one of its ten teeth. On the prize wheel, six wedges of 60 degrees fill the
 * circle, and a further turn of 30 centres the star in its wedge. A die with a single pip gets a
 * larger red one.
 */
export const GAME_PIECES: Artwork[] = [
  looping('Coin|金币|金幣', (phase) => {
    // A loop is half a turn, enough because both faces look alike. At 180 the face is 0.1 wide and
    // the edge 4; past that the edge changes sign, so the rim shows on the other side. The minimum
    // width keeps the face from vanishing.
    const [width, edge] = [Math.max(0.1, Math.abs(cos(phase / 2))), 4 * sin(phase / 2) * (phase > 180 ? -1 : 1)];
    return [
      oval(edge, 0, 34 * width + 1, 34, shade(AMBER)),
      rect(-Math.abs(edge), -34, 2 * Math.abs(edge), 68, shade(AMBER)),
      at(
        -edge,
        0,
        stretch(width, 1, [solid(disc(0, 0, 34, YELLOW), 4), disc(0, -1, 24, AMBER), soft(star(0, 0, 15, CREAM), 1.5)]),
      ),
    ];
  }),
  states('Treasure chest|宝箱|寶箱', {
    'Closed|关闭|關閉': [
      solid(chest_lid, 0, [rect(-46, -110, 13, 80, AMBER), rect(33, -110, 13, 80, AMBER)]),
      chest_box,
    ],
    'Open|打开|打開': [
      rect(-58, -112, 116, 66, AMBER, 16),
      rect(-49, -103, 98, 56, shade(shade(BROWN)), 10),
      [-36, 34, -16, 16, 0].map((x) => solid(disc(x, Math.abs(x) * 0.4 - 68, 17, YELLOW), 4)),
      soft(shape('M22 -84l12 10l-12 14l-12 -14Z', SKY), 1),
      twinkle(-30, -88, 12, WHITE),
      chest_box,
    ],
  }),
  still('Laser bolt|激光子弹|雷射子彈', [
    rect(-36, -10, 72, 20, PINK, 10),
    rect(-16, -4.5, 46, 9, WHITE, 4.5),
    line('M-46 -4h-14M-46 5h-6', PINK, 4),
  ]),
  pinned(
    still('Cannon|大炮|大砲', [
      disc(-38, 0, 9, SLATE),
      solid(shape('M0 -31L86 -20V20L0 31C-44 33 -44 -33 0 -31Z', NAVY), 7, [rect(38, -40, 9, 80, AMBER)]),
      solid(rect(78, -26, 18, 52, AMBER, 7), 5),
      solid(disc(0, 0, 19, AMBER), 3),
      disc(0, 0, 7, BROWN),
    ]),
  ),
  looping('Finish flag|终点旗|終點旗', (phase) => {
    // Grows with the distance from the pole: column 0 does not move, so the flag stays attached.
    // Each column lags 60 degrees behind the one before.
    const wave = (column: number) => column * 2.2 * sin(phase - column * 60);
    return [
      times(20, (i) => {
        // Five columns by four rows. Because five is odd, i % 2 also alternates from row to row
        // and gives a chequered pattern.
        const [column, row] = [i % 5, Math.floor(i / 5)];
        // The rise is the step to the next column's wave, so the right edge of a cell meets the
        // left edge of its neighbour.
        const [top, rise] = [row * 16 - 146 + wave(column), wave(column + 1) - wave(column)];
        // Cells are 18 by 16 apart but 18.3 by 16.3 in size; the small overlap hides seams.
        return shape(`M${column * 18} ${top}l18.3 ${rise}v16.3l-18.3 ${-rise}Z`, i % 2 ? CREAM : RED);
      }),
      line('M0 -150V0', SLATE, 8),
      disc(0, -155, 9, YELLOW),
      solid(rect(-22, -8, 44, 14, STEEL, 6), 4),
    ];
  }),
  states('Door|门|門', {
    'Closed|关闭|關閉': [
      arch(0, 0, 140, 200, STEEL),
      arch(0, 0, 112, 186, BROWN),
      line('M-20 -176V-4M20 -176V-4', shade(BROWN), 3),
      line('M-52 -124h30M-52 -44h30', SLATE, 8),
      solid(disc(37, -84, 9, YELLOW), 3),
    ],
    'Open|打开|打開': [
      arch(0, 0, 140, 200, STEEL),
      arch(0, 0, 112, 186, INK),
      shape('M-56 0V-130Q-50 -160 -24 -168V-12Z', BROWN),
      disc(-31, -84, 5, YELLOW),
    ],
  }),
  states('Spring|弹簧|彈簧', {
    'Normal|正常': spring(44),
    'Pressed|压下|壓下': spring(16),
    'Stretched|弹起|彈起': spring(72),
  }),
  still('Spikes|尖刺', [
    times(4, (i) =>
      at(i * 36, 0, [soft(shape('M-15 0L0 -46L15 0Z', STEEL), 1.5), shape('M0 -46L16 0H3Z', shade(STEEL))]),
    ),
    solid(rect(-22, -3, 152, 15, SLATE, 6), 4),
  ]),
  pinned(
    looping(
      'Saw blade|电锯|圓鋸',
      (phase) => [
        turn(
          phase / 10,
          around(10, () => shape('M-16 -40L12 -58L14 -38Z', shade(STEEL))),
        ),
        solid(disc(0, 0, 44, STEEL), 5),
        solid(disc(0, 0, 18, RED), 3),
        disc(0, 0, 6, INK),
      ],
      3,
    ),
  ),
  still('Magic potion|魔法药水|魔法藥水', [
    rect(-9, -62, 18, 18, TAN, 4),
    solid(joined(disc(0, 0, 34, '#CDEBFB'), rect(-11, -50, 22, 30, '')), 5, [
      shape('M-40 -8Q-20 -16 0 -8T40 -8V40H-40Z', PINK),
    ]),
    rect(-16, -52, 32, 9, SKY, 4),
    disc(-11, 8, 5, tint(PINK, 0.6)),
    disc(10, 14, 3.5, tint(PINK, 0.6)),
  ]),
  {
    title: 'Dice|骰子',
    frames: PIPS.map((pips) => [
      solid(rect(-46, -46, 92, 98, CREAM, 20), 7),
      pips.map((place) =>
        disc(
          (place % 3) * 24 - 24,
          Math.floor(place / 3) * 24 - 24,
          pips.length > 1 ? 8.5 : 14,
          pips.length > 1 ? INK : RED,
        ),
      ),
    ]),
  },
  pinned(
    still('Prize wheel|幸运转盘|幸運轉盤', [
      disc(0, 0, 160, AMBER),
      around(6, (i) => [
        shape(`M0 0V-142A142 142 0 0 1 ${polar(60, 142).join(' ')}Z`, cycle(RAINBOW, i)),
        turn(30, soft(star(0, -94, 17, WHITE), 2)),
      ]),
      around(18, () => disc(0, -151, 4.5, CREAM)),
      disc(0, 0, 26, CREAM),
      disc(0, 0, 14, AMBER),
    ]),
  ),
  states('Traffic light|红绿灯|紅綠燈', {
    'Red|红灯|紅燈': traffic_light(0),
    'Green|绿灯|綠燈': traffic_light(2),
    'Yellow|黄灯|黃燈': traffic_light(1),
  }),
  still(
    'Paddle|挡板|擋板',
    solid(rect(-90, -15, 180, 30, LILAC, 15), 7, [rect(-100, -20, 38, 40, PURPLE), rect(62, -20, 38, 40, PURPLE)]),
  ),
  still('Bouncy ball|弹力球|彈力球', [
    solid(disc(0, 0, 28, TEAL), 5, [shape('M-40 -4Q0 8 40 -14V2Q0 24 -40 12Z', YELLOW)]),
  ]),
];
