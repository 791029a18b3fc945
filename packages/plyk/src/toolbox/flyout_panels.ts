/**
 * Panels of the page among the blocks of a flyout. They lie over its drawing and scroll with it: inside the drawing,
 * Safari would show their parts where they do not belong.
 */

import { listen_to_swipes } from '../page/swipe.ts';
import type { FlyoutItem } from './flyout_items.ts';
import type { FlyoutWorkspace } from './flyout_workspace.ts';

export class FlyoutPanels {
  readonly layer = document.createElement('div');
  private readonly workspace: FlyoutWorkspace;
  /** As last laid out, in px. */
  private readonly heights = new WeakMap<Element, number>();
  private readonly resize_observer: ResizeObserver;

  constructor(workspace: FlyoutWorkspace, on_resize: () => void) {
    this.workspace = workspace;
    this.layer.className = 'blocklyFlyoutPanels';
    workspace.injection_div.append(this.layer);
    listen_to_swipes(workspace, this.layer);
    this.resize_observer = new ResizeObserver((entries) => {
      const has_room = ({ target }: ResizeObserverEntry) => {
        const { offsetHeight } = target as HTMLElement;
        return offsetHeight === 0 || offsetHeight === this.heights.get(target);
      };
      if (!entries.every(has_room)) on_resize();
    });
  }

  /** One that is there already stays in the page: taken out, it would lose its focus. */
  show(panel: HTMLElement): FlyoutItem {
    if (panel.parentNode !== this.layer) {
      this.layer.append(panel);
      this.resize_observer.observe(panel);
    }
    const { offsetWidth, offsetHeight } = panel;
    this.heights.set(panel, offsetHeight);
    const scale = this.workspace.get_scale();
    return {
      element: panel,
      size: { width: offsetWidth / scale, height: offsetHeight / scale },
      padding: 0,
      draw_at: (x, y) => {
        panel.style.translate = `${x * scale}px ${y * scale}px`;
      },
    };
  }

  follow_view() {
    this.layer.style.translate = `0 ${Math.round(this.workspace.scroll_xy.y)}px`;
  }

  dispose() {
    this.resize_observer.disconnect();
  }
}
