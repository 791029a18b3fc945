/*
 * Draws effects as functions of a phase in degrees, each handed to `looping` with its title.
 * Moving particles come from `stream`, which turns the phase into an age and a size for each one,
 * while `lane` gives it a place from side to side; `rising` joins both for things that float up.
 * The rest put the phase straight into `sin`, `cos` or a turn. Each drawing has to look the same
 * at 360 as at 0, or the loop jumps. Later items in a list cover earlier ones.
 */
import { type Artwork, looping } from '../artwork.ts';
import {
  AMBER,
  BLUE,
  CREAM,
  INK,
  LILAC,
  ORANGE,
  PINK,
  PURPLE,
  RAINBOW,
  RED,
  SKY,
  SLATE,
  STEEL,
  shade,
  TEAL,
  tint,
  WHITE,
  YELLOW,
} from '../drawing/colours.ts';
import { lettering } from '../drawing/lettering.ts';
import { solid } from '../drawing/shading.ts';
import {
  around,
  at,
  both_sides,
  cos,
  cycle,
  type Drawing,
  disc,
  fade,
  heart,
  line,
  noise,
  oval,
  polar,
  ring,
  shape,
  sin,
  soft,
  star,
  stretch,
  times,
  turn,
  twinkle,
} from '../drawing/shapes.ts';
import { cloud, drop, flame } from './effect_parts.ts';

/** Particles at even steps of one life from 0 to 1; each grows in and shrinks away, so the loop has no jump. */
const stream = (phase: number, count: number, draw: (age: number, size: number, index: number) => Drawing) =>
  times(count, (i) => {
    // With 4 particles at phase 0 the ages are 0.125, 0.375, 0.625 and 0.875; at phase 90 each is
    // 0.25 older and the last has wrapped round to 0.125. The wrap goes unseen because the size is
    // 0 at both ends of a life. The square root makes particles grow quickly: at age 0.125 the
    // size is already about 0.62.
    const age = (phase / 360 + (i + 0.5) / count) % 1;
    return draw(age, Math.sqrt(sin(180 * age)), i);
  });

/** Spreads the particles of a stream from -1 to 1, neighbours in age far apart. */
const lane = (index: number) => ((index * 0.618) % 1) * 2 - 1;

/**
 * Up is negative, so a life leads from 0 to -170. The sideways swing makes one full wave per life:
 * at age 0.25, particle 1 is at about 56 * 0.236 + 8 = 21 across and -42.5 up. `draw` gets the
 * index but not the age, so a particle keeps its colour and shape for life.
 */
const rising = (phase: number, count: number, draw: (index: number) => Drawing) =>
  stream(phase, count, (age, size, i) =>
    at(56 * lane(i) + 8 * sin(360 * age), -170 * age, draw(i), size, 12 * sin(360 * age + i * 90)),
  );

/**
 * The stem is 5.5 wide around 1.5, so it ends at 4.25, just about flush with the right edge of the
 * head at -7 + 11 = 4.
 */
const note = (colour: string) => [oval(-7, 14, 11, 9, colour), line('M1.5 13V-22Q8 -10 17 -8', colour, 5.5)];
/**
 * The vein starts at -27, 7 units before the blade does, and so serves as the stalk too.
 */
const leaf = (colour: string) => [
  solid(shape('M-20 0Q-4 -20 22 0Q-4 20 -20 0Z', colour), 5),
  line('M-27 0H10', shade(shade(colour)), 2),
];
/**
 * Drawn once, since nothing in it depends on the phase; the callers move, turn and scale it.
 */
const snowflake = around(6, () => line('M0 0V-13M-4 -11L0 -7L4 -11', SKY, 2.4));

/**
 * A phase may be divided only where the picture repeats within a turn. The portal turns by `phase
 * / 4`, 90 degrees a loop, which puts each of its four arms where the next one was. In Sleeping,
 * `phase / 3` ages the three letters by a third, just the gap between them, and their drawing
 * ignores the index, so one can take over from another.
 */
export const LOOPING_EFFECTS: Artwork[] = [
  looping('Sparkle|闪光|閃光', (phase) =>
    (
      [
        [0, 0, 48],
        [-48, -42, 24],
        [50, 34, 28],
        [44, -48, 18],
        [-44, 46, 17],
      ] as const
    ).map(([x, y, r], i) =>
      at(
        x,
        y,
        [twinkle(0, 0, r, i % 2 ? AMBER : YELLOW), twinkle(0, 0, r * 0.45, WHITE)],
        0.8 + 0.45 * cos(phase + i * 140),
      ),
    ),
  ),
  looping('Fire|火焰', (phase) => [
    flame(phase),
    stream(phase, 3, (age, size, i) => disc(34 * lane(i + 1), -104 - 50 * age, 5 * size, ORANGE)),
  ]),
  looping('Fireball|火球', (phase) => [
    at(44, 0, stretch(0.75, 1.2, flame(phase)), 1, -90),
    disc(14, 0, 22, YELLOW),
    disc(18, 0, 12, CREAM),
  ]),
  looping(
    'Lightning|闪电|閃電',
    (phase) => {
      // Added at some corners and taken away at others, so the bolt bends instead of sliding. At
      // phase 90 it is 9: the corner at 10 moves to 19 while the one at 6 moves to -3. The top
      // corners stay put under the cloud.
      const sway = 9 * sin(phase);
      // The remainder is 0 only at exact multiples of 180, so the bright flash needs a phase that
      // lands right on 0 or 180.
      const bolt = shape(
        `M-14 20H26L${10 + sway} 66H38L${6 - sway} 116H24L${-22 + sway} 186L${-8 - sway} 132H-28L${-6 + sway} 84H-34Z`,
        phase % 180 ? AMBER : YELLOW,
      );
      // The glow is a wide line along the bolt's own outline, so it follows the sway. The cloud
      // comes last to cover the bolt's upper end.
      return [
        fade(phase % 180 ? 0.12 : 0.35, line(bolt.d, YELLOW, 22)),
        soft(bolt, 2),
        cloud(phase % 180 ? SLATE : tint(SLATE, 0.2)),
      ];
    },
    4,
  ),
  looping(
    'Rain|下雨',
    (phase) => [
      stream(phase, 10, (age, size, i) =>
        at(64 * lane(i) - 10 * age, 24 + 120 * age, drop(i % 2 ? BLUE : SKY), 0.75 * size, 186),
      ),
      cloud(STEEL),
    ],
    8,
  ),
  looping(
    'Snowfall|下雪',
    (phase) => [
      stream(phase, 8, (age, size, i) =>
        at(62 * lane(i) + 8 * sin(360 * age), 26 + 130 * age, snowflake, size, 120 * age),
      ),
      cloud('#DCE9FA'),
    ],
    10,
  ),
  looping('Tornado|龙卷风|龍捲風', (phase) => [
    times(8, (i) => {
      // Rings go from the ground up: ring 0 has a radius of 12 at height 0, ring 7 one of 76.4 at
      // -154. Eight steps of 45 degrees spread one whole wave over the column; the dark lid uses
      // 315, which is 7 * 45, to stay with the top ring.
      const [x, y, r] = [13 * sin(phase + i * 45), -i * 22, 12 + i * 5 + i * i * 0.6];
      // The gleam is 0.4 of the radius long and its middle moves by at most half the radius, so it
      // stays within 0.7 of the radius from the centre.
      return [
        solid(oval(x, y, r, 13 + i, i % 2 ? STEEL : tint(STEEL)), 5),
        line(`M${x + r * 0.5 * sin(phase + i * 130) - r * 0.2} ${y + 1}h${r * 0.4}`, WHITE, 3.5),
      ];
    }),
    oval(13 * sin(phase + 315), -158, 58, 10, shade(STEEL)),
    times(3, (i) => at((48 + i * 16) * sin(phase + i * 120 + 70), -34 - i * 42, leaf(TEAL), 0.45, phase + i * 70)),
  ]),
  looping(
    'Floating hearts|爱心飘飘|愛心飄飄',
    (phase) => rising(phase, 5, (i) => at(0, 0, solid(heart(i % 2 ? PINK : RED), 5), 0.75 + 0.35 * noise(i))),
    8,
  ),
  looping(
    'Bubbles|泡泡',
    (phase) =>
      rising(phase, 7, (i) =>
        at(
          0,
          0,
          [fade(0.3, disc(0, 0, 22, SKY)), ring(0, 0, 22, SKY, 3), line('M-14 -4Q-12 -12 -4 -14', WHITE, 4)],
          0.55 + 0.6 * noise(i, 2),
        ),
      ),
    8,
  ),
  looping(
    'Music notes|音符',
    (phase) => rising(phase, 5, (i) => note(cycle([PURPLE, ORANGE, TEAL, PINK, BLUE], i))),
    8,
  ),
  looping(
    'Falling leaves|落叶|落葉',
    (phase) =>
      stream(phase, 7, (age, size, i) =>
        at(
          70 * lane(i) + 20 * sin(360 * age),
          200 * age,
          leaf(cycle([ORANGE, AMBER, RED], i)),
          size,
          i * 70 + 50 * cos(360 * age),
        ),
      ),
    10,
  ),
  looping('Sleeping|睡觉|睡覺', (phase) =>
    stream(phase / 3, 3, (age, size) => at(80 * age, -110 * age, lettering('Z', BLUE), size * (0.35 + 0.8 * age), -12)),
  ),
  looping('Dizzy stars|眩晕|暈眩', (phase) => [
    line(oval(0, 0, 62, 20, '').d, tint(AMBER), 4),
    times(3, (i) => {
      // A third of a turn per loop equals the gap between the stars, so each ends where the next
      // began; that works because they are all alike.
      const angle = phase / 3 + i * 120;
      // 62 and 20 are the radii of the line drawn before, which keeps the stars on it. At angle 0
      // a star is lowest, in front, and 1.15 in size; at 180 it is behind and 0.65.
      return at(
        62 * sin(angle),
        20 * cos(angle),
        soft(star(0, 0, 16, YELLOW), 2),
        0.9 + 0.25 * cos(angle),
        14 * sin(angle),
      );
    }),
  ]),
  looping('Rainbow|彩虹', (phase) => [
    RAINBOW.map((colour, i) =>
      line(`M${i * 11 - 125} 0a${125 - i * 11} ${125 - i * 11} 0 0 1 ${250 - i * 22} 0`, colour, 12),
    ),
    both_sides(at(98, 4 + 2 * sin(phase), cloud('#DCEBFF'), 0.58)),
    [-48, 6, 52].map((angle, i) => twinkle(...polar(angle, 146), 9 + 6 * cos(phase + i * 120), YELLOW)),
  ]),
  looping('Shooting star|流星', (phase) => [
    [PINK, AMBER, SKY].map((colour, i) => line(`M0 ${i * 15 - 15}H${-86 - 22 * sin(phase + i * 120)}`, colour, 13)),
    stream(phase, 3, (age, size, i) => twinkle(-30 - 110 * age, i % 2 ? 34 : -34, 10 * size, YELLOW)),
    turn(phase / 5, soft(star(0, 0, 36, YELLOW), 4)),
  ]),
  looping('Magic portal|传送门|傳送門', (phase) =>
    stretch(0.72, 1, [
      disc(0, 0, 106, LILAC),
      disc(0, 0, 94, PURPLE),
      disc(0, 0, 52, shade(PURPLE)),
      turn(
        phase / 4,
        around(4, () => [shape('M0 0C40 -10 50 -60 0 -94C72 -74 58 6 0 0Z', PINK), twinkle(82, -82, 12, LILAC)]),
      ),
      disc(0, 0, 20, INK),
    ]),
  ),
  looping('Force field|能量护盾|能量護盾', (phase) => [
    fade(0.22 + 0.08 * sin(phase), disc(0, 0, 112, SKY)),
    ring(0, 0, 112 + 2 * sin(phase), SKY, 6),
    turn(
      phase / 3,
      around(3, () => [line('M0 -98A98 98 0 0 1 69 -69', tint(SKY, 0.6), 7), twinkle(0, 113, 15, BLUE)]),
    ),
  ]),
];
