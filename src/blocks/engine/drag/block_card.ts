/** Small images of dragged blocks: one bar with the beginning of their text. */
import { create_svg_element } from '#blocks/definitions/building/option_icons.ts';
import { type BlockSvg, capsule_path, hex_path, SIZE, statement_path } from '#plyk';

const WIDTH = 140;
/**
 * The hindmost card is narrower than the others, which makes the pile taper.
 */
const WIDTH_OF_LAST = 106;
/**
 * In the units of the card's own text, before the scale of the ghost applies.
 */
const LONGEST_TEXT = 70;

const bar = (width: number, head = false) =>
  statement_path([{ width, height: SIZE.bar }], { head, notch: false, previous: false, next: false });

/**
 * Only a bar can have a head; hex and capsule outlines are drawn at reporter height without one.
 */
function outline_of({ layout }: BlockSvg) {
  if (layout.outline === 'hex') return hex_path(WIDTH, SIZE.reporter);
  return layout.outline === 'capsule' ? capsule_path(WIDTH, SIZE.reporter) : bar(WIDTH, layout.head !== undefined);
}

const draw_outline = (block: BlockSvg, d: string) => {
  const { fill, stroke } = block.get_colours();
  return create_svg_element('path', { d, fill, stroke, 'stroke-width': 1 });
};

export function draw_top_card(block: BlockSvg) {
  const { head, outline } = block.layout;
  // Text begins after the head's image if there is one, otherwise at the usual inset.
  const start = head ? SIZE.head + SIZE.gap : SIZE.text_end;
  const height = outline === 'bar' ? SIZE.bar : SIZE.reporter;
  const text = create_svg_element('text', { class: 'blocklyText', x: start, y: height / 2 + 6 }, block.to_string());
  const card = create_svg_element('g', { class: 'top' }, draw_outline(block, outline_of(block)), text);
  // A clone, because appending the group itself would take it out of the real block.
  if (head?.field.svg_group) card.append(head.field.svg_group.cloneNode(true));
  return card;
}

/** Cuts the text of a card that is in the page. */
export function shorten_text(card: SVGElement) {
  // Only the card's own text: a cloned head image may hold text further down. The measuring below
  // needs a card that is laid out, so callers append it first.
  const text = card.querySelector<SVGTextElement>(':scope > text');
  if (!text || text.getComputedTextLength() <= LONGEST_TEXT) return;
  let length = 0;
  while (text.getSubStringLength(0, length + 1) <= LONGEST_TEXT) length += 1;
  text.textContent = `${text.textContent?.slice(0, length + 1)} ...`;
}

/** Cards of the next two blocks look out from behind the first, the last one first. */
export function draw_cards_behind(block: BlockSvg) {
  const next = block.get_next_block();
  const last = next?.get_next_block();
  // With two followers the list is [last, next]: the last gets width 106 and depth 2, the next 140
  // and depth 1. SVG paints later elements on top, hence this order. A single follower comes at
  // index 0 and gets width 106 and depth 1.
  const blocks = [last, next].filter((card) => card !== null && card !== undefined);
  return blocks.map((card, index) => {
    const group = create_svg_element(
      'g',
      { class: 'behind' },
      draw_outline(card, bar(index === 0 ? WIDTH_OF_LAST : WIDTH)),
    );
    group.style.setProperty('--depth', String(blocks.length - index));
    return group;
  });
}
