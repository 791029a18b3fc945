/*
 * Draws effects that play once, such as explosions, splashes and confetti, as short rows of
 * frames. `burst` spreads the frames evenly over time and calls a drawing function for each, which
 * builds its picture from `t` and `reach` alone and keeps nothing from the frame before. Parts
 * that end early are guarded by a test on `t` and leave `false` in the drawing. Many sizes are
 * quadratics in `t` that swell and then shrink, so a changed coefficient or guard can let a size
 * drop below zero. Negative y points up.
 */
import type { Artwork, Title } from '../artwork.ts';
import {
  AMBER,
  BLUE,
  CREAM,
  LILAC,
  ORANGE,
  PINK,
  RAINBOW,
  RED,
  SKY,
  STEEL,
  TEAL,
  tint,
  WHITE,
  YELLOW,
} from '../drawing/colours.ts';
import { without } from '../drawing/shading.ts';
import {
  around,
  at,
  cos,
  cycle,
  type Drawing,
  disc,
  fade,
  line,
  noise,
  oval,
  polar,
  rect,
  ring,
  shape,
  soft,
  star,
  stretch,
  times,
  turn,
  twinkle,
} from '../drawing/shapes.ts';
import { drop, puff } from './effect_parts.ts';

/**
 * An effect that happens once: `t` goes from 0 to 1, and `reach` from a half to 1, quickly at first.
 * The first frame is already large, because the library shows it on the tile.
 */
const burst = (title: Title, draw: (t: number, reach: number) => Drawing, count = 6): Artwork => ({
  title,
  pinned: true,
  frames: times(count, (i) => {
    // Dividing by `count - 1` makes the last frame exactly 1, which the `t < 1` guards leave out.
    // `count` must be at least 2, as 1 would give 0 / 0. Six frames give 0, 0.2, 0.4, 0.6, 0.8 and
    // 1.
    const t = i / (count - 1);
    // At those times `reach` is 0.5, 0.68, 0.82, 0.92, 0.98 and 1.
    return draw(t, 1 - 0.5 * (1 - t) ** 2);
  }),
});

/**
 * In Explosion, `Math.round(t * 6)` is the number of the frame, so its seven colours belong to its
 * seven frames; change both together. The puff in the middle has to go before the end, because its
 * scale 1.4 + 2.6t - 5t² would be -1 at `t` 1. The guard at 0.7 draws it last at 4/6, with a scale
 * of 0.91.
 */
export const BURSTS: Artwork[] = [
  burst(
    'Explosion|爆炸',
    (t, reach) => [
      t < 0.4 && turn(t * 60, soft(star(0, 0, 84 + 100 * t, RED, 9, 0.6))),
      around(7, (i) =>
        at(
          0,
          -(34 + 56 * t) * (0.9 + 0.2 * noise(i)),
          puff(cycle([ORANGE, ORANGE, ORANGE, RED, '#9A8FB5', STEEL, STEEL], Math.round(t * 6))),
          0.85 + 2.2 * t - 2.7 * t * t,
        ),
      ),
      t < 0.7 && at(0, 0, puff(t < 0.4 ? YELLOW : AMBER), 1.4 + 2.6 * t - 5 * t * t, t * 90),
      t < 0.3 && star(0, 0, 28 + 50 * t, WHITE, 7),
      turn(
        24,
        around(7, () => disc(0, -122 * reach - 2, 7 - 5 * t, AMBER)),
      ),
    ],
    7,
  ),
  burst(
    'Fireworks|烟花|煙火',
    (t, reach) =>
      at(0, 22 * t * t - 10, [
        around(14, (i) => line(`M0 ${-140 * reach}v${(1 - t * t) * 40}`, i % 2 ? PINK : AMBER, 11 - 6 * t * t)),
        turn(
          13,
          around(14, () => disc(0, -104 * reach, 7 - 4.5 * t * t, SKY)),
        ),
        t < 0.8 && around(8, () => twinkle(0, -58 * reach, 16 - 14 * t, ORANGE)),
        t < 0.3 && twinkle(0, 0, 22 - 50 * t, YELLOW),
      ]),
    12,
  ),
  burst('Water splash|水花', (t, reach) => {
    // Rises from 0.85 to about 1.05 near `t` 0.3, then sinks to 0.55 at 0.8. At 1 only 0.05 would
    // be left, and the crown is no longer drawn.
    const height = 0.85 + 1.3 * t - 2.1 * t * t;
    const crown = (fill: string) =>
      shape(
        'M-44 0Q-50 -34 -78 -56Q-46 -58 -32 -34Q-34 -66 -30 -84Q-12 -66 -4 -44Q6 -78 28 -92Q24 -60 30 -36Q46 -60 78 -58Q50 -34 44 0Q0 14 -44 0Z',
        fill,
      );
    // The hole grows faster than the puddle around it: the half widths go from 56 and 4 to 112 and
    // 104, so a broad pool thins to a ripple.
    return at(0, 56, [
      fade(1.5 - t, without(oval(0, 2, 112 * reach, 24 * reach, tint(SKY)), oval(0, 0, 100 * t + 4, 18 * t + 1, ''))),
      t < 1 && stretch(0.8 + 0.4 * t, height, [crown(SKY), at(0, 2, crown(tint(SKY, 0.6)), 0.55)]),
      times(7, (i) => {
        // Fans the seven drops out from -60 to 60 degrees, 20 apart.
        const [x, y] = polar((i - 3) * 20, (165 + 25 * noise(i)) * reach);
        // The term 70t² pulls the drops down ever faster, like gravity. They tip over on the way:
        // the outermost turns from 48 to 150 degrees.
        return at(
          x * 0.75,
          y * 0.9 - 10 + 70 * t * t,
          drop(i % 2 ? BLUE : SKY),
          0.75 - 0.4 * t,
          (i - 3) * (16 + 34 * t),
        );
      }),
    ]);
  }),
  burst('Smoke puff|烟雾|煙霧', (t) =>
    fade(1.6 - 1.1 * t, [
      around(6, (i) => at(0, -30 - 46 * t, puff(i % 2 ? '#CFCBE6' : '#DEDBEF'), 0.9 + 0.9 * t - 1.4 * t * t)),
      t < 0.7 && at(0, 0, puff('#ECEAF7'), 1.3 - 1.3 * t),
    ]),
  ),
  burst(
    'Hit|击中|擊中',
    (t, reach) => [
      t < 1 &&
        at(
          0,
          0,
          [
            soft(star(0, 0, 58, ORANGE, 8, 0.55), 2),
            turn(10, soft(star(0, 0, 40, YELLOW, 8, 0.55), 2)),
            star(0, 0, 18, WHITE, 8),
          ],
          0.9 + 1.4 * t - 2.8 * t * t,
          30 * t,
        ),
      turn(
        22,
        around(8, () => line(`M0 ${-46 - 50 * reach}v${22 - 18 * t}`, AMBER, 7 - 4 * t)),
      ),
    ],
    5,
  ),
  burst(
    'Confetti|彩纸|彩色紙花',
    (t, reach) =>
      times(44, (i) => {
        // Steps of 137.5 degrees, the golden angle, with a radius that grows by the square root
        // spread the scraps evenly, without visible spokes.
        const [x, y] = polar(i * 137.5, (30 + 125 * Math.sqrt(i / 44)) * reach);
        const colour = cycle(RAINBOW, i);
        // Colour and form hang on `i` alone, so a scrap keeps both from frame to frame.
        const scrap = cycle(
          [
            rect(-8, -5, 16, 10, colour, 2),
            disc(0, 0, 6, colour),
            line('M-11 0q5 -9 11 0t11 0', colour, 4),
            star(0, 0, 10, colour),
            rect(-9, -4, 18, 8, colour),
          ],
          i,
        );
        // The width swings between 0.3 and 1, as if the scrap tumbled, and never reaches zero. `i
        // * 50` keeps neighbours out of step.
        return at(
          x,
          y * 0.85 + 56 * t * t - 24,
          stretch(1, 0.65 + 0.35 * cos(i * 50 + t * 700), scrap),
          1.1 - 0.5 * t * t,
          i * 47 + t * 260,
        );
      }),
    8,
  ),
  burst('Star burst|星星迸发|星星迸發', (t, reach) => [
    ring(0, 0, 66 * reach, tint(YELLOW), 16 * (1 - t) + 1),
    around(6, () => at(0, -104 * reach, soft(star(0, 0, 18, YELLOW), 2), 1.1 - 0.7 * t * t, t * 120)),
    turn(
      30,
      around(6, () => disc(0, -82 * reach, 6 - 4 * t, ORANGE)),
    ),
  ]),
  burst('Shock wave|冲击波|衝擊波', (t, reach) =>
    [
      ring(0, 0, 116 * reach, TEAL, 20 - 17 * t),
      ring(0, 0, 24 + 72 * t, tint(TEAL, 0.5), 12 - 10 * t),
      ...times(12, (i) => turn(30 * i, line(`M0 ${-116 * reach - 20}v${-12 + 9 * t}`, tint(TEAL), 5 - 2 * t))),
    ].map((part) => fade(1.7 - 1.3 * t, part)),
  ),
  burst(
    'Sword slash|刀光',
    (t) =>
      at(
        0,
        0,
        fade(1.8 - 1.4 * t, [
          without(disc(0, 0, 96, LILAC), disc(-38 + 28 * t, -6, 98, '')),
          without(disc(0, 0, 88, CREAM), disc(-20 + 14 * t, -3, 90, '')),
          twinkle(76, 62, 18 - 10 * t, YELLOW),
        ]),
        1,
        80 * t - 40,
      ),
    5,
  ),
];
