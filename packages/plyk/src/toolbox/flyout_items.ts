/** What stands in a flyout between the blocks: texts, images, buttons, lines, and panels of the page. */

import { svg_element } from '../drawing/svg.ts';
import type { FlyoutPanels } from './flyout_panels.ts';
import type { FlyoutParts, FlyoutWidget, WidgetSize } from './flyout_parts.ts';
import type { FlyoutPiece } from './flyout_rows.ts';

export type FlyoutItem<Kind extends Element = Element> = {
  element: Kind;
  size: WidgetSize;
  /** Free room that is part of its height, above and below. */
  padding: number;
  /**
   * Called once the rows are laid out, with a place in units of the workspace, as `size` is.
   */
  draw_at: (x: number, y: number) => void;
};

/**
 * Px of the screen, like the two numbers below; `in_px` converts the result.
 */
const PADDING = 12;
const LINE_HEIGHT = 20;
/** A finger needs so much height; blocks near by lie above it. */
const TARGET_HEIGHT = 44;

/**
 * Gives undefined for a missing attribute or one that is no finite number, so callers can set a
 * default with `??`. A written "0" stays 0 and does not fall back.
 */
export function number_in(element: Element, name: string) {
  const text = element.getAttribute(name);
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined;
}

/** How an element wants to stand in its row. Its numbers are px of the screen. */
export function read_placing(element: Element, scale: number): Omit<FlyoutPiece, 'width' | 'height' | 'gap'> {
  const align = element.getAttribute('align');
  // `top` counts only together with position="fixed". The key `fixed_top` is absent otherwise, not
  // undefined.
  const top = element.getAttribute('position') === 'fixed' ? number_in(element, 'top') : undefined;
  return {
    align: align === 'center' || align === 'right' ? align : 'left',
    inline: element.getAttribute('inline') === 'true',
    margin_right: (number_in(element, 'margin_right') ?? 0) / scale,
    ...(top !== undefined && { fixed_top: top / scale }),
  };
}

/** The widget fills in what it takes; until it knows, it has what the element says. */
function measure(update_callback: FlyoutWidget['update_callback'], element: Element): WidgetSize {
  // The callback changes this very object, so the numbers are read from it only afterwards.
  const size = { width: number_in(element, 'width') ?? 0, height: number_in(element, 'height') ?? 0 };
  update_callback(size);
  return size;
}

export class FlyoutItems {
  readonly layer = svg_element('g', { class: 'blocklyFlyoutItems' });
  private readonly parts: FlyoutParts;
  /** Of the flyout's workspace. Texts and images are drawn in px of the screen. */
  private readonly scale: number;
  private readonly panels: FlyoutPanels;

  constructor(parts: FlyoutParts, scale: number, panels: FlyoutPanels) {
    this.parts = parts;
    this.panels = panels;
    this.scale = scale;
  }

  /** Draws what the elements ask for. What stood there before and is not asked for again goes. */
  show(elements: Element[], line_width: number): FlyoutItem[] {
    // Copied before anything is made, since `children` follows the page and would soon hold the
    // new items too. A panel whose element comes back from `make` is found among the items and
    // stays.
    const before = [...this.layer.children, ...this.panels.layer.children];
    const items = elements.map((element) => this.make(element, line_width));
    for (const element of before) if (!items.some((item) => item.element === element)) element.remove();
    return items;
  }

  private make(element: Element, line_width: number): FlyoutItem {
    const type = element.getAttribute('type') ?? '';
    const panel = this.parts.panels.get(type);
    // Panels go first and return at once: they get neither the button behaviour nor a tip from
    // here.
    if (panel) return this.panels.show(panel);
    const factory = this.parts.widgets.get(type);
    // A registered widget goes before the built-in kinds, even one named "line". The factory is
    // called on each showing, so widgets are not reused.
    const item = factory
      ? this.place_widget(factory(), element)
      : type === 'line'
        ? this.draw_line(line_width)
        : this.draw_text(element);
    if (element.tagName.toLowerCase() === 'button') this.make_button(item.element, element);
    const tip = element.getAttribute('title') ?? element.getAttribute('option');
    if (tip) svg_element('title', {}, item.element).textContent = tip;
    return item;
  }

  private place_widget({ svg_group, update_callback }: FlyoutWidget, element: Element): FlyoutItem<SVGGElement> {
    // The outer group takes the place, so a transform that the widget sets on its own group is not
    // overwritten. It is in the layer before the widget is measured.
    const group = svg_element('g', { class: element.getAttribute('web-class') ?? '' }, this.layer);
    group.append(svg_group);
    const { width, height } = measure(update_callback, element);
    // Only the padding is px of the screen here; the widget's width and height are taken as units
    // of the workspace. At a scale of 0.8, a height of 30 with a vertical_padding of 8 gives a
    // padding of 10 and a height of 50, drawn 10 lower.
    const padding = (number_in(element, 'vertical_padding') ?? 0) / this.scale;
    return {
      element: group,
      size: { width, height: height + 2 * padding },
      padding,
      draw_at: (x, y) => group.setAttribute('transform', `translate(${x} ${y + padding})`),
    };
  }

  private draw_line(width: number): FlyoutItem<SVGGElement> {
    const group = svg_element('g', { class: 'blocklyFlyoutLine' }, this.layer);
    // `width` comes in units of the workspace, and `in_px` divides it again. Half a px down is the
    // middle of the line's height of 1.
    svg_element('path', { d: `M0 .5H${width * this.scale}` }, group);
    return this.in_px(group, width * this.scale, 1);
  }

  /** A text with an image before it, or either. */
  private draw_text(element: Element): FlyoutItem<SVGGElement> {
    const number = (name: string) => number_in(element, name);
    const group = svg_element('g', {}, this.layer);
    group.setAttribute('class', `blocklyFlyoutLabel ${element.getAttribute('web-class') ?? ''}`);
    const href = element.getAttribute('img_url');
    const image_width = href ? (number('img_width') ?? LINE_HEIGHT) : 0;
    const image_height = href ? (number('img_height') ?? image_width) : 0;
    const text = svg_element('text', {}, group);
    text.textContent = element.getAttribute('text');
    // The text can be measured only while it is in the page and shown, which is why the group is
    // put into the layer first and the flyout made visible before it is filled.
    const text_width = Math.ceil(text.getBBox().width);
    // The margin applies only between an image and a text. With the default image of 20 and a text
    // 50 wide, the text begins at 24 and the whole is 74 wide and 44 high.
    const text_left = image_width + (href && text_width ? (number('img_margin_right') ?? 4) : 0);
    const line = Math.max(text_width ? LINE_HEIGHT : 0, image_height);
    const padding = number('vertical_padding') ?? PADDING;
    // A given height replaces the sum, but the padding is still reported, and the flyout takes it
    // off the default gap.
    const height = number('height') ?? line + 2 * padding;
    text.setAttribute('x', String(text_left));
    text.setAttribute('y', String(height / 2));
    if (href) {
      const place = { y: (height - image_height) / 2, width: image_width, height: image_height };
      svg_element('image', { href, ...place }, group);
    }
    const width = number('width') ?? text_left + text_width;
    if (element.tagName.toLowerCase() === 'button') {
      // Centred on the item, and may stand out from it: for a height of 30 it begins at -7 and
      // ends at 37. Though invisible, a fill with no opacity still receives the pointer. It does
      // not count in the item's size.
      const target = { y: (height - TARGET_HEIGHT) / 2, width, height: TARGET_HEIGHT, 'fill-opacity': 0 };
      svg_element('rect', target, group);
    }
    return this.in_px(group, width, height, padding);
  }

  /**
   * The drawing is scaled by 1 / scale, which cancels the scale of the workspace, and the size is
   * divided to match. The padding is already within the height, so `draw_at` does not add it.
   */
  private in_px(group: SVGGElement, width: number, height: number, padding = 0): FlyoutItem<SVGGElement> {
    const { scale } = this;
    return {
      element: group,
      size: { width: width / scale, height: height / scale },
      padding: padding / scale,
      draw_at: (x, y) => group.setAttribute('transform', `translate(${x} ${y}) scale(${1 / scale})`),
    };
  }

  private make_button(group: SVGGElement, element: Element) {
    group.classList.add('blocklyFlyoutButton');
    group.setAttribute('role', 'button');
    group.setAttribute('tabindex', '0');
    const relation = element.getAttribute('relation');
    group.onclick = (event) => {
      // Looked up at the click, so a callback may be registered after the button is drawn. Without
      // one nothing happens.
      this.parts.buttons.get(element.getAttribute('callbackkey') ?? '')?.({ relation }, event);
    };
    group.onkeydown = (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      // Otherwise the space key would also scroll the page.
      event.preventDefault();
      const { left, top } = group.getBoundingClientRect();
      // Keys go the same way as the pointer, through `onclick`; the callback gets the button's
      // upper left corner as the position.
      group.dispatchEvent(new MouseEvent('click', { clientX: left, clientY: top }));
    };
  }
}
