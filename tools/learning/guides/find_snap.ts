import type { Page } from 'playwright-core';
import type { GuideProject } from '#features/learning/guides/guide_projects.ts';
import type { BlockSvg, Plyk } from '#plyk';

declare const Blockly: typeof Plyk;

/** Where the mouse takes a guide's first loose block, and where it lets go of it. */
export async function find_snap(page: Page, { steps }: GuideProject) {
  const joins = steps.flatMap((step) => step.connect_blocks ?? []);
  const found = await page.waitForFunction((expected) => {
    const GRIP = [12, 18] as const;
    const workspace = Blockly.mainWorkspace;
    const block = (id = '') => workspace?.get_block_by_id(id) as BlockSvg | undefined;
    const open = expected.find(({ child_id }) => !block(child_id)?.get_parent_connection());
    const [parent, child] = [block(open?.parent_id), block(open?.child_id)];
    const socket = parent?.inputList.find(({ type }) => type === 'statement')?.connection ?? parent?.next_connection;
    if (!workspace || !parent || !child || !socket) return undefined;
    const grip = (one: BlockSvg, [right, down] = [0, 0]) => {
      const [left, top] = one.get_location();
      const [x, y] = workspace.to_page([left + right + GRIP[0], top + down + GRIP[1]]);
      return { x, y };
    };
    return { from: grip(child), to: grip(parent, parent.get_child_offset(socket)) };
  }, joins);
  return (await found.jsonValue()) as Record<'from' | 'to', { x: number; y: number }>;
}
