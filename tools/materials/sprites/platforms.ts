/*
 * Draws still things to stand on, climb or bump into. The grass, ice and cake platforms share one
 * builder and differ only in colours and details; the others are put together directly from basic
 * shapes.
 */
import { type Artwork, still, type Title } from '../artwork.ts';
import { BROWN, CREAM, GREEN, LIME, PINK, SKY, shade, TAN, tint } from '../drawing/colours.ts';
import { solid } from '../drawing/shading.ts';
import { around, type Drawing, disc, line, oval, rect, shape, times } from '../drawing/shapes.ts';
import { cloud } from './effect_parts.ts';

/** Flat on top, so that whoever stands on it does not wobble. */
function platform(title: Title, top: string, ground: string, details: Drawing) {
  // Six scallops of 40 lead from the right edge at 120 back to -120. Their number times their
  // width has to stay 240, or the outline no longer meets its left side.
  const fringe = times(6, () => 'q-20 20 -40 0').join('');
  // The top comes last, so its scallops hang over the ground and the details. The ground starts at
  // 10, hidden beneath it.
  return still(title, [
    solid(shape('M-114 10H114Q114 62 70 64H-70Q-114 62 -114 10Z', ground), 8),
    details,
    solid(shape(`M-108 0H108Q120 0 120 12V20${fringe}V12Q-120 0 -108 0Z`, top), 5),
  ]);
}

/**
 * The bamboo's five pieces of 84 run from -210 to 210; each band starts 6 above a piece and so
 * covers the seam. The ladder's rails follow its rungs to hide their ends.
 */
export const PLATFORMS: Artwork[] = [
  platform(
    'Grass platform|草地平台',
    LIME,
    BROWN,
    [-74, -20, 30, 76].map((x, i) => oval(x, 40 + (i % 2) * 6, 8, 5, TAN)),
  ),
  platform(
    'Ice platform|冰雪平台',
    '#E4F4FF',
    SKY,
    line('M-70 48l10 -10M-54 48l6 -6M40 50l12 -12M58 48l6 -6', tint(SKY, 0.6), 4),
  ),
  platform('Cake platform|蛋糕平台', PINK, '#F7D296', line('M-98 42H98', CREAM, 7)),
  still('Cloud|云朵|雲朵', cloud('#DCEBFF')),
  still('Brick block|砖块|磚塊', [
    rect(-40, -40, 80, 80, '#B5492F', 7),
    (
      [
        [-38, -38, 36],
        [2, -38, 36],
        [-38, -12, 16],
        [-18, -12, 36],
        [22, -12, 16],
        [-38, 14, 36],
        [2, 14, 36],
      ] as const
    ).map(([x, y, width]) => solid(rect(x, y, width, 23, '#F58B5B', 4), 4)),
  ]),
  still('Wooden crate|木箱', [
    solid(rect(-45, -45, 90, 90, TAN, 8), 5),
    rect(-32, -33, 64, 62, BROWN, 3),
    line('M-11 -31V27M11 -31V27', shade(BROWN), 3),
    line('M-30 27L30 -31', TAN, 13),
    around(4, () => disc(37, 36, 2.6, BROWN)),
  ]),
  still('Ladder|梯子', [
    times(5, (i) => solid(rect(-34, i * 42 - 90, 68, 13, TAN), 4)),
    [-42, 28].map((x) => solid(rect(x, -112, 14, 224, BROWN, 7))),
  ]),
  still(
    'Bamboo pole|竹竿障碍|竹竿障礙',
    times(5, (i) => [
      rect(-36, i * 84 - 210, 72, 84, GREEN, 8),
      rect(16, i * 84 - 206, 20, 78, shade(GREEN), 6),
      solid(rect(-42, i * 84 - 216, 84, 16, LIME, 8), 4),
    ]),
  ),
];
