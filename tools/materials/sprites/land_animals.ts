/*
 * Draws animals and other ground creatures as loops driven by a phase in degrees. The four-legged
 * ones hand their coat, tail, body and head to a shared trot, which places and moves them. The
 * dinosaur and the penguin walk on two legs, and the rest hop, taking their height and squash from
 * one table. The ground is near y = 0, so drawings are built upwards from it with negative y.
 */
import { looping } from '../artwork.ts';
import {
  AMBER,
  BROWN,
  CREAM,
  GREEN,
  INK,
  LILAC,
  LIME,
  NAVY,
  ORANGE,
  PINK,
  PURPLE,
  RED,
  SKY,
  shade,
  TAN,
  TEAL,
  tint,
  WHITE,
  YELLOW,
} from '../drawing/colours.ts';
import { joined, solid } from '../drawing/shading.ts';
import {
  at,
  both_sides,
  cos,
  cycle,
  disc,
  line,
  oval,
  polar,
  rect,
  type Shape,
  shape,
  sin,
  soft,
  star,
  stretch,
  times,
  turn,
} from '../drawing/shapes.ts';
import { eye, eyes, laugh, muzzle, smile } from './face.ts';
import { leg, quadruped, trail } from './gaits.ts';

/**
 * Spans y = -72 to -24, so it covers the tops of the legs, which start at -40 and are painted
 * before it. The radius is half the height, which makes the ends round.
 */
const trunk = (fur: string, markings: Shape[] = []) => solid(rect(-45, -72, 84, 48, fur, 24), 6, markings);
/**
 * The right ear, in the coordinates of a head around its own middle; callers mirror it for the
 * left. Its base reaches into the head, which is painted afterwards and hides the join.
 */
const pointed_ear = (fur: string, inner: string) => [
  soft(shape('M12 -34L38 -56L44 -16Z', fur), 4),
  soft(shape('M24 -33L35 -44L38 -25Z', inner), 2),
];

/**
 * Shared by the legs, tail, trunk, ears and head, so the coat has one tone.
 */
const FOX = '#F7703A';
/**
 * The far foot and the paw with the carrot use a darker shade of it.
 */
const RABBIT = '#FBDDD0';
/**
 * For the mane and the tuft on the tail.
 */
const MANE = '#D9632F';
/**
 * For both balls of snow.
 */
const SNOW = '#E6F0FF';
/**
 * The unicorn's coat, from legs to ear.
 */
const PEARL = '#F1E6FF';

/** One hop: the height, and how far the body is stretched (above 1) or squashed. */
const HOP = [
  { lift: 0, tall: 1 },
  { lift: 0, tall: 0.82 },
  { lift: 14, tall: 1.14 },
  { lift: 34, tall: 1.03 },
  { lift: 18, tall: 1.08 },
  { lift: 0, tall: 0.88 },
];
/**
 * Each entry covers 60 degrees: 0 stands, 60 crouches, 120 takes off, 180 is the top at 34, 240
 * falls and 300 lands squashed. After 360 it starts again from standing.
 */
const hop_at = (phase: number) => cycle(HOP, phase / 60);

/**
 * For the trotting animals, heads are drawn around their own middle and tails from their root,
 * because the gait moves both into place. The dinosaur calls for its legs directly, half a loop
 * apart, with the body painted between the far and the near one. Its body rises as the legs pass
 * each other. The penguin's feet also alternate, and each lifts during half of the loop. The
 * lion's mane is a disc ringed by eleven smaller ones, evenly spaced.
 */
export const LAND_ANIMALS = [
  looping('Cat|小猫|小貓', (phase) =>
    quadruped(phase, {
      fur: '#A9B2D6',
      paws: CREAM,
      tail: [line('M2 4C-30 0 -14 -34 -28 -48', '#A9B2D6', 13), line('M-25 -44L-29 -49', CREAM, 13)],
      body: [
        trunk(
          '#A9B2D6',
          times(3, (i) => oval(-32 + i * 15, -72, 4.5, 18, '#7F88B8')),
        ),
        line('M14 -52Q30 -42 44 -52', RED, 7),
        disc(34, -42, 6, YELLOW),
      ],
      head: [
        both_sides(pointed_ear('#A9B2D6', PINK)),
        solid(oval(0, 0, 48, 39, '#A9B2D6'), 5, [
          oval(8, 26, 24, 17, CREAM),
          ...times(3, (i) => oval(-8 + i * 12, -38, 3.6, i === 1 ? 20 : 15, '#7F88B8')),
        ]),
        eyes(7, 2, 21),
        muzzle(8, 15, '#F2668F'),
        line('M-32 14l-20 -2M-32 21l-18 5M42 14l17 -3M41 21l16 4', INK, 2),
      ],
    }),
  ),
  looping('Dog|小狗', (phase) =>
    quadruped(phase, {
      fur: '#F0B878',
      paws: CREAM,
      tail: at(
        0,
        2,
        solid(shape('M4 6C-20 4 -28 -16 -22 -36C-12 -24 -8 -14 8 -10Z', BROWN), 3),
        1,
        14 * sin(2 * phase),
      ),
      body: [
        trunk('#F0B878', [oval(-20, -68, 19, 18, BROWN)]),
        line('M14 -52Q30 -42 44 -52', TEAL, 8),
        disc(34, -41, 6, YELLOW),
      ],
      head: [
        solid(oval(0, 0, 46, 40, '#F0B878'), 5, [
          oval(9, 24, 25, 18, CREAM),
          oval(8, -8, 7, 36, CREAM),
          disc(-13, 0, 17, TAN),
        ]),
        both_sides(
          at(
            32,
            -30,
            solid(shape('M-6 -4C14 -14 30 10 28 36C26 52 6 50 6 32Q6 10 -6 -4Z', BROWN), 5),
            1,
            trail(phase) * 12 - 6,
          ),
        ),
        eyes(7, 0, 19),
        rect(3, 23, 12, 16, '#FF7F8E', 6),
        at(9, 14, muzzle(0, 0), 1.25),
      ],
    }),
  ),
  looping('Fox|狐狸', (phase) =>
    quadruped(phase, {
      fur: FOX,
      paws: '#5A3048',
      tail: solid(shape('M6 8C-36 20 -66 -14 -56 -58C-22 -52 2 -34 6 8Z', FOX), 6, [
        shape('M-80 -14L-48 -24L-46 -34L-36 -34L-30 -70H-80Z', CREAM),
      ]),
      body: trunk(FOX, [oval(34, -44, 20, 24, CREAM)]),
      head: [
        both_sides(at(-3, 4, pointed_ear(FOX, '#5A3048'), 1.14)),
        solid(
          shape(
            'M0 -38C28 -38 42 -20 46 -2L57 12C44 30 24 38 4 38C-18 38 -42 30 -56 12L-46 -2C-42 -20 -28 -38 0 -38Z',
            FOX,
          ),
          5,
          [shape('M-60 10C-30 2 -6 10 8 22C20 10 36 2 60 10V50H-60Z', CREAM)],
        ),
        eyes(7, 0, 21),
        muzzle(8, 20),
      ],
    }),
  ),
  looping('Lion|狮子|獅子', (phase) =>
    quadruped(phase, {
      fur: AMBER,
      paws: CREAM,
      tail: [line('M2 4C-24 6 -20 -20 -30 -32', AMBER, 8), at(-32, -38, solid(oval(0, 0, 9, 13, MANE), 3), 1, -24)],
      body: trunk(AMBER),
      head: [
        turn(
          4 * trail(phase),
          solid(joined(disc(0, 0, 46, MANE), ...times(11, (i) => disc(...polar((i * 360) / 11, 44), 16, '')))),
        ),
        both_sides([disc(28, -29, 12, AMBER), disc(28, -29, 6, CREAM)]),
        solid(oval(2, 2, 40, 35, AMBER), 5, [oval(8, 23, 20, 15, CREAM)]),
        eyes(7, -1, 17, 0.95),
        muzzle(8, 15, BROWN),
      ],
    }),
  ),
  looping('Unicorn|独角兽|獨角獸', (phase) =>
    quadruped(phase, {
      fur: PEARL,
      paws: LILAC,
      tail: [PINK, YELLOW, SKY].map((colour, i) =>
        line(`M0 0C-20 ${-24 + i * 9} ${-34 + i * 9} -4 ${-38 + i * 9} ${18 + i * 4}`, colour, 11),
      ),
      body: [trunk(PEARL), soft(star(-22, -50, 8, PINK), 1)],
      head: [
        [SKY, LILAC, PINK].map((colour, i) =>
          solid(disc(-38 + i * i * 3 + trail(phase) * 2, 22 - i * 24, 18, colour), 4),
        ),
        at(-22, -32, [oval(0, -10, 9, 17, PEARL), oval(0, -10, 4, 10, PINK)], 1, -18),
        at(
          14,
          -34,
          solid(shape('M-9 2L-1.5 -42H1.5L9 2Z', YELLOW), 0, [
            rect(-10, -14, 20, 4, AMBER),
            rect(-10, -27, 20, 4, AMBER),
          ]),
          1,
          16,
        ),
        solid(joined(oval(0, 0, 42, 38, PEARL), oval(22, 18, 32, 21, '')), 5, [oval(40, 24, 26, 20, '#FFD3E4')]),
        solid(shape('M-24 -30C-14 -50 22 -46 28 -26C14 -30 10 -14 -8 -16Q-2 -22 -6 -27Z', PINK), 3),
        eye(-8, 2),
        eye(27, -5, 0.8),
        disc(43, 17, 2.4, '#D9709A'),
        smile(33, 27, 0.9),
      ],
    }),
  ),
  looping('Dinosaur|恐龙|恐龍', (phase) => [
    leg(phase, [8, -34], shade(GREEN), shade(GREEN), 19),
    at(0, -4 * Math.abs(sin(phase)), [
      (
        [
          [-30, -146, -40],
          [-42, -118, -80],
          [-32, -80, -66],
          [-50, -56, -36],
        ] as const
      ).map(([x, y, angle]) => at(x, y, soft(shape('M-10 6L0 -13L10 6Z', ORANGE)), 1, angle)),
      solid(
        shape(
          `M-22 -96C-28 -66 -50 -46 -88 ${-58 + 12 * trail(phase)}C-76 -26 -36 -18 0 -20C40 -20 40 -66 24 -96Z`,
          GREEN,
        ),
        6,
        [oval(24, -50, 20, 30, '#E6F5A8')],
      ),
      at(8, -64, line('M0 0l14 6l5 -2', shade(GREEN), 10), 1, 22 * cos(phase)),
      at(
        4,
        -116,
        [
          solid(joined(oval(-4, -2, 42, 40, GREEN), rect(-10, -20, 76, 56, '', 27)), 6, [
            disc(-26, -18, 6, LIME),
            disc(-14, -30, 4, LIME),
            disc(-33, -3, 3.5, LIME),
          ]),
          shape('M6 12Q34 20 62 12Q54 29 34 29Q14 28 6 12Z', INK),
          shape('M18 14l5 8l5 -6ZM40 16l5 7l5 -8Z', WHITE),
          eye(6, -9, 1.15),
          disc(52, -5, 2.6, INK),
        ],
        1,
        4 * cos(2 * phase + 40),
      ),
    ]),
    leg(phase + 180, [-12, -36], GREEN, GREEN, 19),
  ]),
  looping('Penguin|企鹅|企鵝', (phase) => [
    [180, 0].map((offset) =>
      at(
        (offset ? -16 : 14) + 8 * cos(phase + offset),
        -6 - 8 * Math.max(0, -sin(phase + offset)),
        solid(oval(4, 0, 17, 7, AMBER), 3),
      ),
    ),
    at(
      0,
      -9,
      [
        both_sides(at(38, -66, solid(oval(0, 22, 11, 28, NAVY), 4), 1, -34 + 16 * sin(phase))),
        solid(
          shape('M0 -134C36 -134 46 -100 48 -60C52 -18 34 0 0 0C-34 0 -52 -18 -48 -60C-46 -100 -36 -134 0 -134Z', NAVY),
          7,
          [joined(oval(7, -40, 34, 38, WHITE), disc(-9, -94, 20, ''), disc(22, -94, 19, ''), oval(7, -76, 30, 16, ''))],
        ),
        line('M-4 -132q-2 -10 -10 -12M2 -132q2 -8 0 -14', NAVY, 4),
        at(-34, -62, solid(rect(-8, 0, 16, 34, RED, 5), 4), 1, 36 + 14 * trail(phase)),
        line('M-42 -66Q4 -52 43 -66', RED, 13),
        eyes(7, -95, 16, 0.9),
        soft(shape('M2 -83H18L11 -75Z', AMBER)),
      ],
      1,
      7 * sin(phase),
    ),
  ]),
  looping('Rabbit|小兔子', (phase) => {
    // Both values come from one entry, so height and squash cannot drift apart.
    const { lift, tall } = hop_at(phase);
    // The width changes against the height, but less: a tall of 0.82 gives about 1.13, and 1.14
    // gives about 0.92. Stretching is about the ground line, so a squashed rabbit stays on its
    // feet. The lift also swings the ears back and tips the feet, by 34 degrees for the far one at
    // the top.
    return at(
      0,
      -lift,
      stretch(1 / tall ** 0.6, tall, [
        solid(disc(-36, -26, 13, WHITE), 4),
        at(16, -8, oval(4, 0, 16, 8, shade(RABBIT)), 1, lift),
        solid(oval(-2, -34, 32, 30, RABBIT), 6, [oval(12, -30, 16, 19, WHITE)]),
        at(-14, -8, solid(oval(4, 0, 19, 8, RABBIT), 3), 1, lift * 1.2),
        at(26, -40, [
          line('M8 -8l6 -12M8 -8l13 -4', GREEN, 5),
          soft(shape('M2 -10L12 -2L-10 16Z', ORANGE)),
          disc(-6, 2, 7, shade(RABBIT)),
        ]),
        [-12, 20].map((x) =>
          at(
            x,
            -112,
            solid(oval(0, -28, 12, 34, RABBIT), 0, [oval(1, -26, 5.5, 23, tint(PINK, 0.2))]),
            1,
            x * 0.5 - lift * 0.7,
          ),
        ),
        solid(oval(6, -86, 44, 36, RABBIT), 5),
        eyes(13, -85, 19),
        rect(10, -67, 8, 9, WHITE, 2),
        muzzle(14, -75, '#F2668F'),
      ]),
    );
  }),
  looping('Frog|青蛙', (phase) => {
    // The lift also decides the mouth: open in the air, a plain line on the ground.
    const { lift, tall } = hop_at(phase);
    // Follows the lift up to 20, so at the top, where the lift is 34, the legs do not grow too
    // long.
    const reach = Math.min(lift, 20);
    // The hind legs lie outside the stretch, so only the body and the front legs are squashed. On
    // the ground the knee is at (52, -30) and the foot at (38, -6), folded; with a reach of 20
    // they are at (40, -10) and (38, 14), almost straight. The jump is 1.3 times the table's
    // height.
    return at(0, -lift * 1.3, [
      both_sides([
        line(`M24 -22L${52 - reach * 0.6} ${-30 + reach}L38 ${reach - 6}`, shade(LIME), 15),
        oval(46, reach - 5, 17, 6, shade(LIME)),
      ]),
      stretch(1 / tall ** 0.6, tall, [
        solid(
          joined(oval(0, -32, 34, 28, LIME), oval(4, -64, 50, 30, ''), disc(-18, -90, 18, ''), disc(30, -90, 18, '')),
          5,
          [oval(5, -22, 21, 20, '#F1F8C0')],
        ),
        [-17, 31].map((x) => [disc(x, -90, 13, WHITE), eye(x + 2, -90, 0.85)]),
        lift ? laugh(7, -63, 1.5) : line('M-14 -64Q8 -46 30 -65', INK, 3.4),
        line('M-16 -28L-14 -4h-6M26 -28L24 -4h6', GREEN, 8),
      ]),
    ]);
  }),
  looping('Snowman|雪人', (phase) => {
    // Besides the jump, the lift moves the arms and the loose end of the scarf.
    const { lift, tall } = hop_at(phase);
    // Rises to 0.7 of the table's height, 23.8 at the top. There the arms have swung from -12 to
    // -46 degrees and the scarf from 14 to 65.
    return at(
      0,
      -lift * 0.7,
      stretch(1 / tall ** 0.6, tall, [
        both_sides(at(34, -58, line('M0 0H36M24 0l9 -10', BROWN, 5), 1, -12 - lift)),
        solid(oval(0, -38, 46, 38, SNOW), 8),
        [-44, -26].map((y) => disc(9, y, 4.5, NAVY)),
        at(-22, -68, solid(rect(-8, 0, 16, 34, TEAL, 5), 4), 1, 14 + lift * 1.5),
        line('M-30 -72Q2 -58 32 -72', TEAL, 14),
        solid(oval(2, -102, 41, 35, SNOW)),
        at(
          -4,
          -128,
          [disc(0, -32, 9, CREAM), solid(shape('M-32 0C-30 -38 30 -38 32 0Z', RED)), rect(-37, -6, 74, 13, AMBER, 6.5)],
          1,
          -10,
        ),
        eyes(8, -104, 17, 0.85),
        smile(8, -82),
        soft(shape('M8 -98L36 -91L8 -90Z', ORANGE), 2),
      ]),
    );
  }),
  looping('Jelly monster|果冻怪|果凍怪', (phase) => {
    // Uses the same hop as the others, but exaggerates the squash below.
    const { lift, tall } = hop_at(phase);
    // Width and height use the same power, one inverted, so their product stays 1 and the jelly
    // seems to keep its volume. A tall of 0.82 becomes about 0.79 high and 1.27 wide, a stronger
    // wobble than the other hoppers have.
    return at(
      0,
      -lift,
      stretch(1 / tall ** 1.2, tall ** 1.2, [
        both_sides(soft(shape('M18 -76L36 -100L38 -64Z', YELLOW))),
        solid(
          shape(
            'M0 -86C36 -86 50 -52 54 -22C58 0 40 0 30 -2Q16 4 0 -1Q-16 4 -30 -2C-40 0 -58 0 -54 -22C-50 -52 -36 -86 0 -86Z',
            tint(PURPLE, 0.2),
          ),
          9,
          [disc(-32, -52, 6, LILAC), disc(-22, -68, 4, LILAC), disc(-40, -34, 4, LILAC)],
        ),
        disc(9, -52, 19, WHITE),
        eye(13, -52, 1.15),
        laugh(10, -23, 1.3),
        shape('M3 -26l3 6l4 -5Z', WHITE),
      ]),
    );
  }),
];
