/** Where blocks are in the editor's page, for tests and films that drag them with the mouse. */
import type { BlockSvg, Plyk } from '#plyk';

declare const Blockly: typeof Plyk;

/** Where a block is held, from its top left corner. */
export const GRIP = { x: 26, y: 14 };
/** From the corner of a loop to the corner of its first block, in workspace units. */
const MOUTH = { x: 18, y: 42 };

/** Where a block snaps to the block of that type. */
export type Snap = { below: string } | { inside: string };
export type MeasuredBlock = { id: string; x: number; y: number; height: number; scale: number; parent?: string };

/** Runs in the page. Of several blocks of a type it takes the first of the flyout, and the newest of the scripts. */
export function measure_block([type, is_offered]: readonly [string, boolean]): MeasuredBlock | undefined {
  const main = Blockly.mainWorkspace;
  const blocks = (is_offered ? main?.get_toolbox()?.flyout.workspace : main)?.get_all_blocks() ?? [];
  const block = blocks.filter((one) => one.type === type).at(is_offered ? 0 : -1) as BlockSvg | undefined;
  if (!block) return undefined;
  const [x, y] = block.get_page_position();
  const scale = block.workspace.get_scale();
  return { id: block.id, x, y, height: block.height * scale, scale, parent: block.parent_block?.type };
}

export const parent_of = (snap: Snap) => ('below' in snap ? snap.below : snap.inside);

/** The top left corner of a block that has snapped to `parent`. */
export const snapped_corner = (snap: Snap, { x, y, height, scale }: MeasuredBlock) =>
  'below' in snap ? { x, y: y + height } : { x: x + MOUTH.x * scale, y: y + MOUTH.y * scale };
