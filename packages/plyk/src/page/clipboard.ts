/**
 * Copying and pasting, as XML kept by the page: what is copied from one actor can be pasted to another. The editor may
 * look at what is about to be pasted and change it (`set_pre_paste`).
 */

import type { BlockSvg } from '../drawing/view.ts';
import { json } from '../stored/json.ts';
import { xml } from '../stored/xml.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

/** In px of the page. */
export type MousePosition = [x: number, y: number];

type Paste = { mouse_position: MousePosition; is_move_to_default: boolean };
export type PrePaste = (
  xml_block: Element,
  mouse_position: MousePosition,
  is_move_to_default: boolean,
) => Paste & { xml_block: Element };
export type PrePasteExtend = (
  xml_blocks: Element[],
  mouse_position: MousePosition,
  is_move_to_default: boolean,
) => Paste & { xml_blocks: Element[] };

/** In workspace units. */
type Place = [x: number, y: number];

/** A copy beside its original, when there is no pointer to go by. */
const BESIDE = 32;

let copied: string[] = [];

export class Clipboard {
  pre_paste: PrePaste | undefined;
  pre_paste_extend: PrePasteExtend | undefined;
  private readonly workspace: WorkspaceSvg;

  constructor(workspace: WorkspaceSvg) {
    this.workspace = workspace;
  }

  is_empty() {
    return copied.length === 0;
  }

  /** Each block with everything that hangs on it. */
  copy(blocks: BlockSvg[]) {
    copied = blocks.map((block) => {
      const element = xml.block_to_dom(block);
      // A block inside a script has no place of its own in it.
      const [x, y] = block.get_location();
      element.setAttribute('x', String(x));
      element.setAttribute('y', String(y));
      return xml.dom_to_text(element);
    });
  }

  /** At a point of the page, or (`is_move_to_default`) beside where the blocks were copied. */
  paste(mouse_position: MousePosition, is_move_to_default = false) {
    let blocks = copied.map((text) => xml.text_to_dom(text));
    let place: Paste = { mouse_position, is_move_to_default };
    const [single] = blocks;
    if (single && blocks.length === 1 && this.pre_paste) {
      const { xml_block, ...changed } = this.pre_paste(single, mouse_position, is_move_to_default);
      blocks = [xml_block];
      place = changed;
    } else if (blocks.length > 1 && this.pre_paste_extend) {
      const { xml_blocks, ...changed } = this.pre_paste_extend(blocks, mouse_position, is_move_to_default);
      blocks = xml_blocks;
      place = changed;
    }
    if (blocks.length > 0) this.build(blocks, place);
  }

  private build(elements: Element[], { mouse_position, is_move_to_default }: Paste) {
    const { workspace } = this;
    workspace.change(() => {
      const lying = new Set(workspace.get_top_blocks().map((block) => String(block.get_location())));
      const pasted = elements.map((element) => {
        const data = json.reset_element_ids(json.block_dom_to_json(element));
        json.json_to_workspace(data, workspace);
        return workspace.get_block_by_id(Object.keys(data.blocks)[0] ?? '') as BlockSvg;
      });
      // Several blocks keep their places towards one another.
      const places = pasted.map((block) => block.get_location());
      const corner: Place = [Math.min(...places.map(([x]) => x)), Math.min(...places.map(([, y]) => y))];
      let [x, y] = is_move_to_default ? this.find_place_beside(corner) : workspace.from_page(...mouse_position);
      const place_of = ([left, top]: Place): Place => [
        Math.round(x + left - corner[0]),
        Math.round(y + top - corner[1]),
      ];
      // A copy that hid another one would look as if nothing had come.
      while (places.some((place) => lying.has(String(place_of(place))))) {
        x += BESIDE;
        y += BESIDE;
      }
      for (const [index, block] of pasted.entries()) block.move_to(...place_of(places[index] ?? corner));
      workspace.select(pasted[0] ?? null);
    });
  }

  /** Beside the original, or in the corner of the view when that is out of sight, as it may be in another actor. */
  private find_place_beside([left, top]: Place): Place {
    const view = this.workspace.get_view_area();
    const [x, y] = [left + BESIDE, top + BESIDE];
    const is_seen = x >= view.left && x < view.right && y >= view.top && y < view.bottom;
    return is_seen ? [x, y] : [view.left + 2 * BESIDE, view.top + 2 * BESIDE];
  }
}
