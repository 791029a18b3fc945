/** The blocks of a flyout. Most are made once and come back whenever their category opens; others are rebuilt. */

import type { BlockSvg } from '../drawing/view.ts';
import { build_element } from '../stored/build.ts';
import { dom_to_text } from '../stored/xml_text.ts';
import type { FlyoutWorkspace } from './flyout_workspace.ts';

export class FlyoutBlocks {
  private readonly workspace: FlyoutWorkspace;
  private readonly is_lasting: (block: BlockSvg) => boolean;
  /** By their XML. */
  private readonly kept = new Map<string, BlockSvg>();
  private passing: BlockSvg[] = [];

  constructor(workspace: FlyoutWorkspace, is_lasting: (block: BlockSvg) => boolean) {
    this.workspace = workspace;
    this.is_lasting = is_lasting;
  }

  /** The block of each element. One that can't be built is left out. */
  show(elements: Element[], may_keep: (element: Element) => boolean): Map<Element, BlockSvg> {
    for (const block of this.passing.splice(0)) block.dispose();
    const shown = new Map<Element, BlockSvg>();
    const taken = new Set<BlockSvg>();
    for (const element of elements) {
      const block = may_keep(element) ? this.take_kept(element, taken) : this.build_passing(element);
      if (!block) continue;
      taken.add(block);
      shown.set(element, block);
    }
    return shown;
  }

  /** The next time all are made anew. Those on the screen stay until then. */
  forget() {
    this.passing.push(...this.kept.values());
    this.kept.clear();
  }

  private take_kept(element: Element, taken: Set<BlockSvg>): BlockSvg | undefined {
    const key = dom_to_text(element);
    const kept = this.kept.get(key);
    if (kept && !kept.disposed) return taken.has(kept) ? this.build_passing(element) : kept;
    const block = this.build(element);
    if (!block) return undefined;
    if (this.is_lasting(block)) this.kept.set(key, block);
    else this.passing.push(block);
    return block;
  }

  private build_passing(element: Element) {
    const block = this.build(element);
    if (block) this.passing.push(block);
    return block;
  }

  private build(element: Element): BlockSvg | undefined {
    try {
      return build_element(this.workspace, element) as BlockSvg;
    } catch (error) {
      reportError(error);
      return undefined;
    }
  }
}
