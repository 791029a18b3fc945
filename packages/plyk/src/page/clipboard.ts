/**
 * Copying and pasting, as XML kept by the page: what is copied from one actor can be pasted to another. The editor may
 * look at what is about to be pasted and change it (`set_pre_paste`), and bring along what the blocks need
 * (`set_clipboard_hooks`).
 */

import { type Area, joined, shifted } from '../drawing/area.ts';
import { measure_stack } from '../drawing/block_canvas.ts';
import { way_to_free_place } from '../drawing/free_place.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { get_note_areas } from '../notes/block_note.ts';
import { bring_into_view } from '../notes/bring_into_view.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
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

export type ClipboardHooks = {
  copied(scripts: BlockDataJson): void;
  /** Takes the scripts under their new ids and gives those to build. Scripts that it adds get places beside them. */
  pasted(scripts: BlockDataJson): BlockDataJson;
};

/** In workspace units. */
type Place = [x: number, y: number];

/** From the corner of the view, where there is no place to go by. */
const CORNER = 64;

let copied: string[] = [];

const joined_data = (parts: BlockDataJson[]): BlockDataJson => ({
  blocks: Object.assign({}, ...parts.map(({ blocks }) => blocks)),
  connections: Object.assign({}, ...parts.map(({ connections }) => connections)),
  comments: Object.assign({}, ...parts.map(({ comments }) => comments)),
});

const get_area = (script: BlockSvg) => measure_stack(script).whole;

/** Moves all by `way`, and on to where nothing is in their way. Gives the area that they cover then. */
function move_to_free_place(scripts: BlockSvg[], way: Place, taken: Area[], view: Area): Area {
  const area = shifted(scripts.map(get_area).reduce(joined), way);
  const on = way_to_free_place(area, taken, view);
  for (const script of scripts) {
    const [x, y] = script.get_location();
    script.move_to(Math.round(x + way[0] + on[0]), Math.round(y + way[1] + on[1]));
  }
  return shifted(area, on);
}

export class Clipboard {
  pre_paste: PrePaste | undefined;
  pre_paste_extend: PrePasteExtend | undefined;
  hooks: ClipboardHooks | undefined;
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
      // A block inside a script has no place of its own in it, and is as visible as the script.
      const [x, y] = block.get_location();
      element.setAttribute('x', String(x));
      element.setAttribute('y', String(y));
      element.setAttribute('visible', block.get_root_block().visible);
      return xml.dom_to_text(element);
    });
    this.hooks?.copied(joined_data(blocks.map(json.block_to_json)));
  }

  /** At a point of the page, or (`is_move_to_default`) where the blocks were copied; beside it when something is there. */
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
    const copies = joined_data(elements.map((element) => json.reset_element_ids(json.block_dom_to_json(element))));
    const data = this.hooks?.pasted(copies) ?? copies;
    workspace.change_and_scroll(() => {
      const notes = workspace.get_comments().map((note) => note.get_area());
      const stacks = workspace.canvas.get_stacks().map(({ area }) => area);
      const taken = [...stacks, ...notes, ...get_note_areas(workspace.get_all_blocks()).values()];
      const view = workspace.get_view_area();
      json.json_to_workspace(data, workspace);
      const built = Object.keys(data.blocks).flatMap((id) => workspace.get_block_by_id(id) ?? []);
      const scripts = built.filter((block) => !block.get_parent_connection());
      const pasted = scripts.filter(({ id }) => id in copies.blocks);
      // What was copied together keeps its places towards one another.
      const places = pasted.map((block) => block.get_location());
      const corner: Place = [Math.min(...places.map(([x]) => x)), Math.min(...places.map(([, y]) => y))];
      const [x, y] = is_move_to_default ? this.find_own_place(corner) : workspace.from_page(...mouse_position);
      const place = move_to_free_place(pasted, [x - corner[0], y - corner[1]], taken, view);
      taken.push(place);
      for (const block of scripts.filter((script) => !pasted.includes(script))) {
        const { left, top } = get_area(block);
        taken.push(move_to_free_place([block], [place.left - left, place.top - top], taken, view));
      }
      workspace.select(pasted[0] ?? null);
      bring_into_view(workspace, place);
    });
  }

  /** Where the blocks were copied, or the corner of the view when that is out of sight, as it may be in another actor. */
  private find_own_place([x, y]: Place): Place {
    const view = this.workspace.get_view_area();
    const is_seen = x >= view.left && x < view.right && y >= view.top && y < view.bottom;
    return is_seen ? [x, y] : [view.left + CORNER, view.top + CORNER];
  }
}
