/** Says what a block does while the pointer rests on it. */
import type { WorkspaceSvg } from './workspace_svg.ts';

/** Milliseconds without a movement. */
const REST = 700;
/** From the pointer's tip, clear of the pointer itself. In px. */
const BESIDE = 16;
const EDGE = 8;

class Tooltip {
  private element: HTMLDivElement | undefined;
  private waiting: ReturnType<typeof setTimeout> | undefined;

  /** Lets the blocks of a workspace explain themselves. */
  watch(workspace: WorkspaceSvg) {
    const { svg_root } = workspace;
    svg_root.addEventListener('pointermove', ({ pointerType, buttons, target, clientX, clientY }) => {
      this.hide();
      if (pointerType === 'touch' || buttons !== 0) return;
      this.waiting = setTimeout(() => {
        const text = workspace.block_at(target as Element)?.get_tooltip();
        if (text) this.show(text, clientX, clientY);
      }, REST);
    });
    for (const name of ['pointerleave', 'pointerdown', 'wheel', 'keydown']) {
      svg_root.addEventListener(name, () => this.hide(), { passive: true });
    }
  }

  /** Shows a text beside a point of the window. */
  show(text: string, x: number, y: number) {
    this.hide();
    const element = document.createElement('div');
    element.className = 'blocklyTooltipDiv';
    element.setAttribute('role', 'tooltip');
    element.textContent = text;
    document.body.append(element);
    const { width, height } = element.getBoundingClientRect();
    const below = y + BESIDE + height <= innerHeight - EDGE;
    element.style.left = `${Math.max(EDGE, Math.min(x, innerWidth - width - EDGE))}px`;
    element.style.top = `${below ? y + BESIDE : y - BESIDE - height}px`;
    this.element = element;
  }

  hide() {
    clearTimeout(this.waiting);
    this.element?.remove();
    this.element = undefined;
  }
}

export const tooltip = new Tooltip();
