import { create_svg_element } from '#blocks/definitions/building/option_icons.ts';
import { draw_cards_behind, draw_top_card, shorten_text } from './block_card.ts';
import { DeleteIcon, type DraggedElement, is_note } from './delete_icon.ts';

/** Of the card, at scale 1. A hand further out than it holds it nearer to its beginning. */
const CARD = { width: 140, height: 40, grip_x: 40, grip_y: 20 };
const NOTE_GRIP = 12;

/** Outside the block area, a small image of what is dragged follows the pointer in its place. */
export class DragGhost {
  private readonly layer = create_svg_element('svg', { class: 'tavlonBlockDraggingReplacement' });
  private readonly delete_icon = new DeleteIcon();
  private dragged: DraggedElement | undefined;
  private image: SVGElement | undefined;
  /**
   * Unset until the first pointer move, then fixed until the ghost ends, so that the image doesn't
   * slide under the hand.
   */
  private grip: [x: number, y: number] | undefined;
  private ended = new AbortController();

  active(element: DraggedElement) {
    // Ends a ghost that is still active, so that its listener and its class on the real element
    // don't stay behind.
    this.forget();
    this.dragged = element;
    const { left, top } = this.get_real_element(element).getBoundingClientRect();
    // Until the pointer moves, the image lies where the real element is.
    this.layer.style.translate = `${left}px ${top}px`;
    this.draw(element);
    this.get_real_element(element).classList.add('tavlonDraggedAway');
    // An aborted controller can't be used again, so each ghost gets its own; end() aborts it to
    // remove the listener.
    this.ended = new AbortController();
    window.addEventListener('pointermove', (event) => this.follow(event), { signal: this.ended.signal });
  }

  /** The element is back in the block area, still in the hand. */
  terminate() {
    this.end('returned');
  }

  /** The drag is over. */
  drop() {
    this.end('dropped');
  }

  add_delete_icon() {
    if (this.dragged && this.image) this.delete_icon.create(this.dragged, this.image);
  }

  remove_delete_icon() {
    this.delete_icon.dispose();
  }

  private get_real_element(element: DraggedElement): SVGElement {
    return is_note(element) ? element.svg_group : element.workspace.drag_surface.svg;
  }

  private draw(element: DraggedElement) {
    const scale = element.workspace.get_scale();
    const image = create_svg_element('g', { transform: `scale(${scale})` });
    // The layer has to be in the page before shorten_text() below can measure the text.
    if (!this.layer.isConnected) document.body.prepend(this.layer);
    this.layer.replaceChildren(create_svg_element('g', { class: 'ghost' }, image));
    this.image = image;
    if (is_note(element)) {
      image.append(element.draw_icon());
      return;
    }
    const top = draw_top_card(element);
    image.append(...draw_cards_behind(element), top);
    shorten_text(top);
  }

  private follow({ clientX, clientY }: PointerEvent) {
    const { dragged } = this;
    if (!dragged) return;
    this.grip ??= this.find_grip(dragged, clientX, clientY);
    this.layer.style.translate = `${clientX - this.grip[0]}px ${clientY - this.grip[1]}px`;
  }

  private find_grip(element: DraggedElement, pointer_x: number, pointer_y: number): [number, number] {
    // The image of an expanded note is just its icon, so the place of the hand on the large note
    // would be of no use.
    if (is_note(element) && element.get_record().expanded) return [NOTE_GRIP, NOTE_GRIP];
    const scale = element.workspace.get_scale();
    const { left, top } = this.get_real_element(element).getBoundingClientRect();
    const [x, y] = [pointer_x - left, pointer_y - top];
    // Sizes are scaled to screen pixels. At scale 0.5 the card is 70 wide: a hand 30 from the left
    // stays at 30, but one at 90 is moved to 20. Height works the same way, with 20 as the limit
    // and 10 as the grip.
    return [x >= CARD.width * scale ? CARD.grip_x * scale : x, y >= CARD.height * scale ? CARD.grip_y * scale : y];
  }

  private end(how: 'dropped' | 'returned') {
    const { dragged, image } = this;
    // Ending twice, or without a ghost, does nothing, so callers needn't check.
    if (!dragged || !image) return;
    this.ended.abort();
    this.get_real_element(dragged).classList.remove('tavlonDraggedAway');
    this.dragged = undefined;
    this.image = undefined;
    this.grip = undefined;
    const ghost = image.parentElement;
    ghost?.classList.add(how);
    // Animations of children, such as the bin's, bubble up to here; only the ghost's own end
    // removes it.
    ghost?.addEventListener('animationend', ({ target }) => target === ghost && ghost.remove());
  }

  private forget() {
    this.end('returned');
    // Clears at once what end() would leave until its animation is over.
    this.layer.replaceChildren();
  }
}
