/*
 * Builds looping animations of creatures that fly, float or swim. Each is a function from a phase
 * in degrees to a layered drawing, painted from back to front, with the face near the end. One
 * phase drives every moving part, and the waves take whole multiples of it, so a loop ends in the
 * pose it started from. The fliers, the ghost and the octopus share one rise and fall, while the
 * fish sways about its middle instead.
 */
import { looping } from '../artwork.ts';
import {
  AMBER,
  BLUE,
  CREAM,
  INK,
  LILAC,
  PINK,
  PURPLE,
  RED,
  SKY,
  shade,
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
  type Drawing,
  disc,
  line,
  oval,
  rect,
  shape,
  sin,
  soft,
  stretch,
  times,
} from '../drawing/shapes.ts';
import { eye, eyes, laugh, smile } from './face.ts';

/** The body rises as the wings beat down. */
const hover = (phase: number, content: Drawing) => at(0, 5 * cos(phase - 30), content);

/** A wing that points up from its origin, seen from the side: it flattens and turns over as it beats. */
const beating = (phase: number, wing: Drawing) => stretch(1, cycle([1, 0.6, -0.5, -0.85, -0.4, 0.7], phase / 60), wing);

/**
 * The skin and the bones are two paths through the same joints: shoulder (8, 0), wrist (2, -62)
 * and tip (-66, -70), so move them together. The shoulder stays near the origin because the beat
 * squashes and flips the wing about that point; further away, the wing would come loose from the
 * body.
 */
const leathery_wing = (skin: string, bone: string) => [
  shape('M8 0L2 -62L-66 -70Q-50 -54 -58 -36Q-38 -36 -38 -14Q-22 -18 -14 2Z', skin),
  line('M8 0L2 -62L-66 -70M2 -62L-56 -37M2 -62L-37 -16', bone, 4.5),
];

/**
 * Order within an entry is depth: the dragon's far wing, in shaded colours, comes before the body
 * and its near wing after it. The bee's wings follow 2 * phase, two beats to a loop, and the
 * slower sine added to them keeps the two beats from looking alike. The bat's wing swings from -32
 * to 40 degrees and is mirrored, so both sides beat together.
 */
export const FLYERS_AND_SWIMMERS = [
  looping('Dragon|小飞龙|小飛龍', (phase) => {
    // Shared by the tail's spade and the end of the body's outline, which lie at tail - 8 and tail
    // - 12. Both rise and fall by up to 10, so the tip stays attached.
    const tail = 10 * sin(phase);
    return hover(phase, [
      at(4, -18, beating(phase, leathery_wing(shade(AMBER), shade(RED))), 0.95, 8),
      at(-92, tail - 8, soft(shape('M6 8L-18 -10L12 -12Z', AMBER))),
      line('M14 26l-4 18', shade(RED), 15),
      solid(
        shape(`M30 -30C0 -34 -20 -20 -40 -4C-56 8 -74 6 -90 ${tail - 12}C-84 26 -44 38 -6 38C34 38 48 4 30 -30Z`, RED),
        6,
        [oval(22, 22, 28, 24, CREAM)],
      ),
      line('M-16 26l-8 19h6M26 6l14 9', RED, 14),
      at(-10, -8, beating(phase, leathery_wing(AMBER, shade(RED)))),
      at(
        44,
        -46,
        [
          [-20, 8].map((x) =>
            soft(shape(`M${x - 7} -28Q${x - 8} -46 ${x - 16} -54Q${x + 6} -52 ${x + 9} -30Z`, CREAM), 2),
          ),
          solid(joined(oval(0, 0, 40, 36, RED), oval(26, 13, 32, 22, '')), 6),
          eye(-6, -3, 1.1),
          eye(26, -11, 0.8),
          disc(48, 6, 2.5, INK),
          shape('M24 21l4 8l5 -7Z', WHITE),
          line('M12 17Q26 26 44 20', INK, 3),
        ],
        1,
        3 * sin(phase),
      ),
    ]);
  }),
  looping('Bird|小鸟|小鳥', (phase) =>
    hover(phase, [
      at(
        -36,
        6,
        [-20, 4, 28].map((angle) => at(0, 0, oval(-16, 0, 20, 7, BLUE), 1, angle)),
        1,
        10 * sin(phase),
      ),
      line('M-8 34l-8 11M6 36l-7 11', AMBER, 4),
      line('M8 -38q-2 -12 -12 -14M14 -37q4 -10 0 -17', BLUE, 5),
      solid(shape('M38 -10Q56 -8 64 1Q54 10 38 10Z', AMBER), 6),
      solid(oval(0, 0, 45, 40, SKY), 6, [oval(18, 32, 32, 22, CREAM)]),
      eye(22, -10, 1.1),
      at(
        -8,
        4,
        beating(
          phase,
          shape('M12 0C22 -30 0 -56 -30 -62C-38 -54 -32 -46 -28 -42C-42 -40 -38 -28 -30 -24C-38 -14 -24 4 12 0Z', BLUE),
        ),
      ),
    ]),
  ),
  looping('Bee|蜜蜂', (phase) =>
    hover(phase, [
      [-6, -42].map((angle, i) =>
        at(
          -8,
          -20,
          solid(oval(0, -28, 15, 29, i ? '#C9EDFF' : '#A5DCFA'), 4),
          1,
          angle + 26 * cos(2 * phase) + 8 * sin(phase),
        ),
      ),
      soft(shape('M-54 2L-70 10L-52 14Z', INK), 2),
      line('M-24 32l-4 11M-6 34l-3 11', INK, 5),
      solid(oval(-16, 6, 42, 31, YELLOW), 6, [rect(-46, -40, 11, 90, '#4A2C4E'), rect(-24, -40, 11, 90, '#4A2C4E')]),
      [14, 36].map((x) =>
        at(x, -30, [line('M0 0Q0 -16 8 -22', INK, 3.4), disc(9, -23, 5, INK)], 1, x - 30 + 10 * sin(phase)),
      ),
      solid(oval(26, -4, 34, 31, YELLOW), 5),
      eyes(31, -4, 14, 0.85),
      smile(32, 11),
    ]),
  ),
  looping('Bat|蝙蝠', (phase) =>
    hover(phase, [
      both_sides(
        at(
          26,
          4,
          [
            shape('M0 -12Q26 -44 70 -26Q74 -6 68 12Q56 0 46 16Q34 2 22 18Q12 8 0 14Z', '#5E3296'),
            line('M32 -28L46 12M32 -28L22 14M32 -28L66 8', PURPLE, 2.6),
          ],
          1,
          -36 * cos(phase) + 4,
        ),
      ),
      line('M-9 32v10M11 32v10', '#5E3296', 6),
      both_sides([soft(shape('M8 -28L30 -54L34 -14Z', PURPLE)), shape('M18 -28L28 -42L30 -22Z', PINK)]),
      solid(oval(0, 0, 38, 35, PURPLE), 6, [joined(disc(-9, -1, 17, LILAC), disc(19, -1, 17, ''))]),
      eyes(5, -1, 14, 0.9),
      shape('M-3 19l3 8l4 -7ZM7 20l4 7l3 -9Z', WHITE),
      smile(6, 18, 1.3),
    ]),
  ),
  looping('Ghost|小幽灵|小幽靈', (phase) => {
    // Four scallops drawn from right to left, carrying on from (42, 48) in the body's outline.
    // Their ends lie 25 apart at x = 17, -8, -33 and -58. Each scallop is 100 degrees ahead of the
    // one before, and its end 50 ahead of its own middle, so a ripple runs along the hem.
    const hem = times(
      4,
      (i) => `Q${30 - i * 25} ${68 + 9 * sin(phase + i * 100)} ${17 - i * 25} ${48 + 4 * sin(phase + i * 100 + 50)}`,
    );
    // The tilt, from 2 to 8 degrees, is applied inside the hover, so the ghost still rises
    // straight up. One arm is painted before the body and the other after it, which puts them on
    // opposite sides.
    return hover(
      phase,
      at(
        0,
        0,
        [
          at(38, 6, oval(12, 0, 18, 9, shade('#E6DFFF')), 1, -24 + 20 * sin(phase)),
          solid(shape(`M-46 -16C-46 -78 48 -78 48 -16Q48 20 42 48${hem.join('')}Q-46 22 -46 -16Z`, '#E6DFFF'), 8),
          at(-40, 8, oval(-10, 0, 18, 9, '#E6DFFF'), 1, 20 * sin(phase)),
          eyes(9, -20, 18, 1.05),
          laugh(10, -1, 1.2),
        ],
        1,
        5 + 3 * sin(phase),
      ),
    );
  }),
  looping('Fish|小鱼|小魚', (phase) =>
    at(
      0,
      0,
      [
        at(
          -40,
          0,
          stretch(
            0.85 + 0.2 * cos(phase),
            1,
            solid(shape('M6 0C-8 -22 -28 -36 -42 -32Q-40 -12 -28 0Q-40 12 -42 32C-28 36 -8 22 6 0Z', PINK)),
          ),
          1,
          16 * sin(phase),
        ),
        shape(`M-26 -24Q${-26 + 5 * sin(phase)} -50 -14 -54Q12 -52 22 -30Z`, PINK),
        shape('M-16 28Q-20 44 -14 48Q2 46 8 32Z', shade(PINK)),
        solid(oval(0, 0, 52, 38, TEAL), 7, [oval(14, 36, 42, 17, CREAM)]),
        line('M-24 -16q-7 7 0 14M-34 -6q-6 6 0 12M-12 -24q-7 7 0 14', tint(TEAL), 3),
        at(2, 10, solid(shape('M0 0Q-14 -12 -26 -6Q-28 12 -16 14Q-6 10 0 0Z', YELLOW), 3), 1, 24 * cos(phase)),
        eye(26, -8, 1.15),
        smile(39, 11, 0.9),
      ],
      1,
      -3 * sin(phase),
    ),
  ),
  looping('Octopus|章鱼|章魚', (phase) =>
    hover(phase, [
      [2.9, 1.1, 2, 0.1].map((place, i) => {
        // From -1 to 1. The place shifts the wave, by 116 degrees for 2.9 but 4 for 0.1, so
        // neighbouring arms curl at different moments.
        const curl = sin(phase + place * 40);
        // A larger place starts further out and swings more: 2.9 gives x = 34 and a reach from
        // 44.6 to 73.6, while 0.1 gives x = 6 and a reach from 5.4 to 6.4.
        const [x, reach] = [5 + place * 10, 4 + place * (19 + 5 * curl)];
        // Starts at y = 16, under the head that is painted later, so the joint is hidden. The
        // first two places are the back row, in a darker tone, and the other two fall between them
        // in front.
        const arm = line(
          `M${x} 16C${x} ${56 - place * 6} ${reach + 6} ${72 - place * 9} ${reach + 16} ${56 - place * 9 - 10 * curl}`,
          i < 2 ? shade('#FF8B73') : '#FF8B73',
          14,
        );
        // Mirroring turns four places into eight arms, and the left and right of a pair curl in
        // step.
        return both_sides(arm);
      }),
      stretch(
        1 + 0.04 * sin(phase),
        1 - 0.04 * sin(phase),
        solid(oval(0, -16, 52, 48, '#FF8B73'), 6, [
          disc(-26, -44, 7, '#FFB5A0'),
          disc(-10, -54, 4, '#FFB5A0'),
          disc(-38, -28, 4, '#FFB5A0'),
        ]),
      ),
      eyes(7, -8, 20, 1.1),
      laugh(8, 10),
    ]),
  ),
];
