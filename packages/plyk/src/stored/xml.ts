/** Blocks as XML elements, both ways (`Plyk.xml`). */
import type { Block } from '../model/block.ts';
import type { Workspace } from '../model/workspace.ts';
import { build_element } from './build.ts';
import { is_block_element } from './xml_read.ts';
import { dom_to_text, text_to_dom } from './xml_text.ts';
import { block_to_text } from './xml_write.ts';

/** The block with everything inside it and below it. */
function block_to_dom(block: Block): Element {
  return text_to_dom(block_to_text(block));
}

/** Builds an element's blocks; those whose id is taken get a new one. An element that can't be built changes nothing. */
function dom_to_block(element: Element, workspace: Workspace): Block {
  return workspace.change(() => build_element(workspace, element));
}

/** Builds every block below the root element. */
function dom_to_workspace(root: Element, workspace: Workspace): Block[] {
  return workspace.change(() => {
    const built: Block[] = [];
    try {
      for (const element of root.children) {
        if (is_block_element(element)) built.push(build_element(workspace, element));
      }
    } catch (error) {
      for (const block of built) block.dispose();
      throw error;
    }
    return built;
  });
}

export const xml = { text_to_dom, dom_to_text, block_to_dom, dom_to_block, dom_to_workspace };
