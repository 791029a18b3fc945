import { type Area, contains, grown } from './area.ts';
import { svg_element } from './svg.ts';

type GridOptions = { spacing: number; step: number };

/** How far the paper reaches beyond the view when it is laid out, in workspace units. */
const REACH = 5000;

/** The squared paper below the blocks. It moves with them. Every `step`th line is the second colour. */
export class Grid {
  private readonly options: GridOptions;
  private readonly lines: SVGPathElement;
  private readonly step_lines: SVGPathElement;
  readonly rect: SVGRectElement;
  /** The part of the workspace that has paper. */
  private area: Area = { left: 0, top: 0, right: 0, bottom: 0 };

  constructor(options: GridOptions, defs: SVGDefsElement, id: string) {
    this.options = options;
    const size = options.spacing * options.step;
    const pattern = svg_element('pattern', { id, width: size, height: size, patternUnits: 'userSpaceOnUse' }, defs);
    // Chromium takes the paper to be opaque when it rasterises with a GPU: on a transparent one, what was dragged over
    // it would leave pieces behind.
    svg_element('rect', { class: 'blocklyGridGround', width: size, height: size }, pattern);
    this.lines = svg_element('path', { fill: 'none', stroke: '#f0eff3' }, pattern);
    this.step_lines = svg_element('path', { fill: 'none', stroke: '#e9e7ee' }, pattern);
    this.rect = svg_element('rect', { class: 'blocklyGrid', fill: `url(#${id})`, 'pointer-events': 'none' });
  }

  set_color(line: string, second: string) {
    this.lines.setAttribute('stroke', line);
    this.step_lines.setAttribute('stroke', second);
  }

  /** The lines stay one px thick. */
  set_scale(scale: number) {
    const { spacing, step } = this.options;
    const size = spacing * step;
    const px = 1 / scale;
    const cross = (line: number) => {
      const at = line * spacing + px / 2;
      return `M${at} 0V${size}M0 ${at}H${size}`;
    };
    const between = Array.from({ length: step - 1 }, (_line, index) => cross(index + 1));
    this.lines.setAttribute('d', between.join(''));
    this.step_lines.setAttribute('d', cross(0));
    for (const path of [this.lines, this.step_lines]) path.setAttribute('stroke-width', String(px));
  }

  /** Sees to paper wherever the view is. It reaches so far that most scrolls need none. */
  cover(view: Area) {
    if (contains(this.area, view)) return;
    this.area = grown(view, REACH);
    const { left, top, right, bottom } = this.area;
    const place = { x: left, y: top, width: right - left, height: bottom - top };
    for (const [name, value] of Object.entries(place)) this.rect.setAttribute(name, String(value));
  }
}
