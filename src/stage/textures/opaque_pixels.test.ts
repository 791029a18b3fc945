// @vitest-environment page
import { expect, test } from 'vitest';
import { convex_groups } from './convex_groups.ts';
import { internal_points, is_opaque, type OpaquePixels, outlines } from './opaque_pixels.ts';

/** An image from rows of text: "#" can be seen. */
function image(...rows: string[]): OpaquePixels {
  // The first row sets the width, so the rows must be equally long, or the mask would shift
  // against it.
  const width = rows[0]?.length ?? 0;
  return { width, height: rows.length, mask: Uint8Array.from(rows.join(''), (pixel) => (pixel === '#' ? 255 : 0)) };
}

/** An image with a pixel wherever `has_pixel` says so. */
function shape(size: number, has_pixel: (x: number, y: number) => boolean): OpaquePixels {
  const mask = Uint8Array.from({ length: size * size }, (_, i) =>
    has_pixel(i % size, Math.floor(i / size)) ? 255 : 0,
  );
  return { width: size, height: size, mask };
}

// Corners on the rim have neighbours outside the image, which count as transparent. At 25 the
// corner at 24 still has pixel 24 beyond it; at 12 none does.
test.each([
  [12, []],
  [25, ['12,12', '24,12', '12,24', '24,24']],
])('a full square of %i pixels has these sample points within', (size, points) => {
  expect(internal_points(shape(size, () => true)).map(({ x, y }) => `${x},${y}`)).toEqual(points);
});

test('each area has one outline along its edge; holes and empty images have none', () => {
  const areas = outlines(
    image(
      '#####..', //
      '#...#.#',
      '#####..',
    ),
  );
  // One point for each pixel edge: 2 × (5 + 3) = 16 round the ring, 4 round the single pixel. The
  // ring's hole is walked too, but its area is negative.
  expect(areas.map((line) => line.length)).toEqual([16, 4]);
  expect(outlines(image('...', '...'))).toEqual([]);
});

test('convex groups cover an image that is not convex, and little more', () => {
  const moon = shape(200, (x, y) => Math.hypot(x - 100, y - 100) < 90 && Math.hypot(x - 150, y - 100) > 70);
  const groups = outlines(moon).flatMap(convex_groups);
  const is_in_group = (x: number, y: number) =>
    groups.some((group) =>
      group.every((from, i) => {
        const to = group[(i + 1) % group.length] ?? from;
        // The groups run clockwise on the screen, so a point within has each edge's line at its
        // right hand or runs through it.
        return (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x) >= 0;
      }),
    );
  let differences = 0;
  for (let y = 0; y < 200; y++) {
    for (let x = 0; x < 200; x++) {
      // Pixel centres, counted whether a group misses an opaque pixel or covers a transparent one.
      if (is_in_group(x + 0.5, y + 0.5) !== is_opaque(moon, x, y)) differences++;
    }
  }
  const area = moon.mask.filter(Boolean).length;
  expect(differences / area).toBeLessThan(0.15);
  expect(groups.length).toBeLessThan(15);
});
