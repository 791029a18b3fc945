import { renderer } from '../drawing/theme.ts';
import { Field } from '../fields/field.ts';

/** Kept free at the edges of the window. */
const EDGE = 8;

const QUIETLY = { preventScroll: true };

/**
 * The one place for what lies above the page while something is edited: text inputs, menus. A field that owns it is
 * the field being edited.
 */
class WidgetDiv {
  private element: HTMLDivElement | undefined;
  private owner: unknown;
  private on_hide: (() => void) | undefined;
  private focused_before: Element | null = null;

  get DIV(): HTMLDivElement {
    if (!this.element) {
      this.element = document.createElement('div');
      this.element.className = 'blocklyWidgetDiv';
      document.body.append(this.element);
    }
    return this.element;
  }

  get is_open() {
    return this.owner !== undefined;
  }

  /** Empties the place and gives it to an owner, who is told once when it ends. */
  show(owner: unknown, on_hide?: () => void) {
    this.hide();
    this.owner = owner;
    this.on_hide = on_hide;
    this.focused_before = document.activeElement;
    if (owner instanceof Field) owner.focus(true);
  }

  hide() {
    if (this.owner === undefined) return;
    const { owner, on_hide } = this;
    this.owner = undefined;
    this.on_hide = undefined;
    on_hide?.();
    if (owner instanceof Field) owner.focus(false);
    // The owner's last words may have opened it for somebody else.
    if (this.owner === undefined) {
      // The keys go back to the blocks, unless somebody else has them by now.
      if (this.DIV.contains(document.activeElement)) (this.focused_before as SVGElement | null)?.focus(QUIETLY);
      this.DIV.replaceChildren();
      this.DIV.removeAttribute('style');
    }
  }

  hide_if_owner(owner: unknown) {
    if (this.owner === owner) this.hide();
  }

  /** Places it at a point of the window, moved in where it would stand out. */
  position(x: number, y: number) {
    const { DIV } = this;
    const { width, height } = DIV.getBoundingClientRect();
    DIV.style.left = `${Math.max(EDGE, Math.min(x, innerWidth - width - EDGE))}px`;
    DIV.style.top = `${Math.max(EDGE, Math.min(y, innerHeight - height - EDGE))}px`;
  }

  /** Places it below something, or above it where there is more room. */
  position_beside({ left, top, bottom }: DOMRect) {
    const { height } = this.DIV.getBoundingClientRect();
    const gap = renderer.STATEMENT_ROW_PADDING_Y_TO_FIELD;
    const fits_below = bottom + gap + height <= innerHeight - EDGE || bottom < innerHeight - top;
    this.position(left, fits_below ? bottom + gap : top - gap - height);
  }
}

export const widget_div = new WidgetDiv();
