/** The one place for what lies above the page while something is edited: text inputs, menus. */
class WidgetDiv {
  private element: HTMLDivElement | undefined;
  private owner: unknown;
  private on_hide: (() => void) | undefined;

  get DIV(): HTMLDivElement {
    if (!this.element) {
      this.element = document.createElement('div');
      this.element.className = 'blocklyWidgetDiv';
      document.body.append(this.element);
    }
    return this.element;
  }

  /** Empties the place and gives it to an owner, who is told once when it ends. */
  show(owner: unknown, on_hide?: () => void) {
    this.hide();
    this.owner = owner;
    this.on_hide = on_hide;
  }

  hide() {
    if (this.owner === undefined) return;
    const { on_hide } = this;
    this.owner = undefined;
    this.on_hide = undefined;
    on_hide?.();
    // The owner's last words may have opened it for somebody else.
    if (this.owner === undefined) {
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
    const edge = 8;
    DIV.style.left = `${Math.max(edge, Math.min(x, innerWidth - width - edge))}px`;
    DIV.style.top = `${Math.max(edge, Math.min(y, innerHeight - height - edge))}px`;
  }
}

export const widget_div = new WidgetDiv();
