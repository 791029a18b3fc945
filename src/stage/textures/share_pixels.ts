import type { Size } from '#document/project_document.ts';

type Drawing = { own_size: Size; min_density: number; max_density: number };

/**
 * With how many pixels for each of its own a drawing is to be drawn, where `wanted` would be sharp. Earlier groups come
 * first. Within a group all lack as much, or an animation would change between sharp and blurred costumes.
 */
export function share_pixels<D extends Drawing>(wanted: Map<D, number>[], max_pixels: number): Map<D, number> {
  const shares = new Map<D, number>();
  let free = max_pixels;
  for (const group of wanted) {
    const densities = [...group]
      .filter(([drawing]) => !shares.has(drawing))
      .map(([drawing, density]) => [drawing, Math.min(density, drawing.max_density)] as const);
    // The fewest it has anyway.
    const pixels = densities
      .filter(([{ min_density }, density]) => density > min_density)
      .reduce((sum, [{ own_size }, density]) => sum + density ** 2 * own_size.width * own_size.height, 0);
    const share = pixels > free ? Math.sqrt(free / pixels) : 1;
    for (const [drawing, density] of densities) {
      shares.set(drawing, Math.max(density * share, drawing.min_density));
    }
    free -= pixels * share ** 2;
  }
  return shares;
}
