/*
 * Draws the bin that marks a dragged block or note as about to be deleted, and works out where it
 * sits. The place depends on the element's shape, and the icon is appended to whatever layer the
 * caller passes. Hiding only starts an animation; the group leaves the page when that ends, and
 * can then be shown again.
 */
import './drag.css';
import { create_svg_element } from '#blocks/definitions/building/option_icons.ts';
import { type BlockSvg, BU, type NoteSvg } from '#plyk';

export type DraggedElement = BlockSvg | NoteSvg;

export const is_note = (element: DraggedElement): element is NoteSvg => BU.base.is_workspace_comment(element);

const SIZE = 22;

/** Where the bin's corner stands, from the corner of what is dragged. */
function get_delete_icon_place(element: DraggedElement): [x: number, y: number] {
  const [x, y] = get_shift(element);
  // Centres the bin on the shifted corner: a hex reporter's [10, 0] becomes [-1, -11].
  return [x - SIZE / 2, y - SIZE / 2];
}

function get_shift(element: DraggedElement): [x: number, y: number] {
  if (is_note(element)) return element.get_record().expanded ? [-20, -20] : [-12, -16];
  if (element.output_connection) return element.layout.outline === 'hex' ? [10, 0] : [4, 0];
  // The root decides, so a block without an output that hangs under a starting block gets that
  // block's shift.
  return element.get_root_block().is_starting_block() ? [-20, -4] : [0, 0];
}

/** A small bin beside what is dragged: let go here, it is gone. */
export class DeleteIcon {
  private readonly group = create_svg_element(
    'g',
    { class: 'blocklyDeleteIcon' },
    create_svg_element(
      'svg',
      { class: 'blocklyDeleteIconShow', width: SIZE, height: SIZE },
      create_svg_element('use', { href: '#iconjimulajitong' }),
    ),
  );

  constructor() {
    // Removal waits for the closing animation. The name is checked because other animations on the
    // group, or inside it, end here too.
    this.group.addEventListener('animationend', ({ animationName }) => {
      if (animationName === 'delete_icon_dispose') this.group.remove();
    });
  }

  create(element: DraggedElement, layer: SVGElement) {
    // Without this a bin shown again would keep its closing class, and could be removed while it
    // is needed.
    this.group.classList.remove('blocklyDeleteIconDispose');
    this.group.setAttribute('transform', `translate(${get_delete_icon_place(element).join(' ')})`);
    layer.append(this.group);
  }

  dispose() {
    this.group.classList.add('blocklyDeleteIconDispose');
  }
}
