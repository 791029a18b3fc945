import { clamp } from '#app/utils/numbers.ts';
import { cellKey, traceBoundaries, type XY } from './grid_boundaries.ts';

const TILE_BITS = 4;
const TILE = 1 << TILE_BITS;
const FAR_OUTSIDE = -1e6;

type Tile = XY & { depths: Float32Array };

/**
 * The area that a round tip has covered, as a sparse signed distance field. A step costs the same however long the
 * stroke is and however often it crosses itself, which a union of outlines cannot offer.
 */
export class SweptDisc {
  /** Distance between samples. */
  readonly spacing: number;
  private readonly radius: number;
  private readonly tiles = new Map<number, Tile>();

  constructor(radius: number) {
    this.spacing = clamp(radius / 4, 0.45, 3);
    this.radius = radius / this.spacing;
  }

  /** Moves the tip along a straight line. */
  sweep(from: XY, to: XY) {
    const { spacing } = this;
    const [dx, dy] = [(to.x - from.x) / spacing, (to.y - from.y) / spacing];
    // Short pieces keep the box of samples around a slanted line small.
    const pieces = Math.ceil(Math.hypot(dx, dy) / Math.max(this.radius * 2, 8)) || 1;
    for (let i = 0; i < pieces; i++) {
      this.stamp(from.x / spacing + (dx * i) / pieces, from.y / spacing + (dy * i) / pieces, dx / pieces, dy / pieces);
    }
  }

  private stamp(startX: number, startY: number, dx: number, dy: number) {
    const reach = this.radius + 1.5;
    const left = Math.floor(startX + Math.min(dx, 0) - reach);
    const right = Math.ceil(startX + Math.max(dx, 0) + reach);
    const top = Math.floor(startY + Math.min(dy, 0) - reach);
    const bottom = Math.ceil(startY + Math.max(dy, 0) + reach);
    const lengthSquared = dx * dx + dy * dy || 1;
    for (let row = top >> TILE_BITS; row <= bottom >> TILE_BITS; row++) {
      for (let column = left >> TILE_BITS; column <= right >> TILE_BITS; column++) {
        const { x: tileX, y: tileY, depths } = this.tileAt(column, row);
        for (let y = Math.max(top, tileY); y <= Math.min(bottom, tileY + TILE - 1); y++) {
          for (let x = Math.max(left, tileX); x <= Math.min(right, tileX + TILE - 1); x++) {
            const at = (y - tileY) * TILE + x - tileX;
            const known = depths[at] ?? FAR_OUTSIDE;
            if (known > 2) continue;
            const along = clamp(((x - startX) * dx + (y - startY) * dy) / lengthSquared, 0, 1);
            const awayX = x - startX - along * dx;
            const awayY = y - startY - along * dy;
            depths[at] = Math.max(known, this.radius - Math.sqrt(awayX * awayX + awayY * awayY));
          }
        }
      }
    }
  }

  private tileAt(column: number, row: number) {
    const key = cellKey(column, row);
    let tile = this.tiles.get(key);
    if (!tile) {
      tile = { x: column * TILE, y: row * TILE, depths: new Float32Array(TILE * TILE).fill(FAR_OUTSIDE) };
      this.tiles.set(key, tile);
    }
    return tile;
  }

  private depthAt(x: number, y: number) {
    const tile = this.tiles.get(cellKey(x >> TILE_BITS, y >> TILE_BITS));
    return tile?.depths[(y - tile.y) * TILE + x - tile.x] ?? FAR_OUTSIDE;
  }

  /** Closed polygons with a corner about every `spacing`: clockwise around the area, anticlockwise around holes. */
  contours(): XY[][] {
    const isFilled = (x: number, y: number) => this.depthAt(x, y) > 0;
    const topCells: XY[] = [];
    for (const { x: tileX, y: tileY, depths } of this.tiles.values()) {
      for (let at = 0; at < depths.length; at++) {
        if ((depths[at] ?? 0) <= 0 || (at >= TILE && (depths[at - TILE] ?? 0) > 0)) continue;
        const cell = { x: tileX + (at % TILE), y: tileY + (at >> TILE_BITS) };
        if (!isFilled(cell.x, cell.y - 1)) topCells.push(cell);
      }
    }
    return traceBoundaries(isFilled, topCells).map((sides) =>
      sides.map(({ x, y, dx, dy }) => {
        const inner = this.depthAt(x, y);
        const share = inner / (inner - this.depthAt(x + dx, y + dy));
        return { x: (x + dx * share) * this.spacing, y: (y + dy * share) * this.spacing };
      }),
    );
  }
}
