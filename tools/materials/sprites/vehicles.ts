/*
 * Draws three vehicles that move in a loop and a race car that stays still. The phase, in degrees,
 * only changes a few points, a height or a tilt by way of `sin` and `cos`, so each loop closes at
 * 360. Hulls come after the parts fixed to them and hide the joints.
 */
import { type Artwork, looping, still } from '../artwork.ts';
import { AMBER, BLUE, BROWN, CREAM, INK, NAVY, ORANGE, RED, SLATE, shade, TEAL, YELLOW } from '../drawing/colours.ts';
import { solid } from '../drawing/shading.ts';
import { cos, disc, line, oval, rect, shape, sin, soft, stretch, turn } from '../drawing/shapes.ts';

/**
 * The spaceship's outer flame ends between -80 and -104 and the inner one between -64 and -80, a
 * quarter turn apart, so the tips never meet. The submarine's propeller uses half the phase: `cos`
 * goes from 1 to -1 in a loop, and `Math.abs` makes both ends alike and keeps the height between 9
 * and 28. The boat rocks 3 degrees to each side, sails and all.
 */
export const OWN_VEHICLES: Artwork[] = [
  looping(
    'Spaceship|宇宙飞船|太空船',
    (phase) => [
      shape(`M-48 -13Q-70 -14 ${-92 - 12 * cos(phase)} 0Q-70 14 -48 13Z`, ORANGE),
      shape(`M-48 -7Q-60 -8 ${-72 - 8 * sin(phase)} 0Q-60 8 -48 7Z`, YELLOW),
      [1, -1].map((side) =>
        stretch(1, side, [
          line('M-34 -50H6', SLATE, 6),
          soft(shape('M-36 -14L-50 -56H-28L24 -16Z', side > 0 ? RED : shade(RED))),
        ]),
      ),
      rect(-56, -15, 20, 30, SLATE, 5),
      solid(shape('M-44 -20C0 -32 50 -20 76 0C50 20 0 32 -44 20Z', '#DCE1F7'), 6, [rect(52, -30, 40, 60, RED)]),
      solid(oval(16, -1, 22, 12, BLUE), 4),
    ],
    4,
  ),
  looping(
    'Submarine|潜水艇|潛水艇',
    (phase) => [
      line('M10 -60V-84H24', SLATE, 8),
      line('M-84 0H-100', SLATE, 6),
      oval(-100, 0, 7, 9 + 19 * Math.abs(cos(phase / 2)), ORANGE),
      soft(shape('M-50 -20L-84 -40V40L-50 20Z', ORANGE)),
      solid(rect(-22, -66, 54, 40, ORANGE, 12)),
      solid(shape('M-90 0C-60 -54 94 -60 94 0C94 60 -60 54 -90 0Z', YELLOW), 8),
      [-30, 10, 50].map((x) => [disc(x, -2, 16, CREAM), solid(disc(x, -2, 11.5, BLUE), 4)]),
    ],
    4,
  ),
  looping(
    'Sailing boat|帆船',
    (phase) =>
      turn(3 * sin(phase), [
        line('M0 -10V-166', BROWN, 6),
        shape(`M0 -168L-32 ${-160 + 5 * cos(phase)}L0 -148Z`, RED),
        solid(shape(`M-8 -144Q${-44 + 4 * cos(phase)} -90 -76 -34H-8Z`, CREAM), 6, [rect(-90, -80, 90, 16, TEAL)]),
        solid(shape(`M8 -150Q${76 + 6 * cos(phase)} -100 74 -34H8Z`, AMBER)),
        solid(shape('M-84 -22H94Q76 20 44 20H-52Q-78 14 -84 -22Z', RED), 7, [rect(-100, -30, 200, 17, CREAM)]),
      ]),
    4,
  ),
  still('Race car from above|俯视赛车|俯視賽車', [
    [-38, 16].map((x) => rect(x, -29, 24, 58, INK, 6)),
    solid(shape('M-48 -18Q0 -28 52 -12Q60 0 52 12Q0 28 -48 18Z', RED), 4, [rect(-60, -4, 130, 8, CREAM)]),
    rect(-56, -25, 13, 50, NAVY, 4),
    rect(-22, -12, 38, 24, NAVY, 12),
    disc(-6, 0, 9, YELLOW),
  ]),
];
