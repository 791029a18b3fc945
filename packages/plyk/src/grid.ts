import { svg_element } from './svg.ts';

export type GridOptions = { spacing: number; step: number };

/** The squared paper behind the blocks. Every `step`th line is the second colour. */
export class Grid {
  private readonly options: GridOptions;
  private readonly pattern: SVGPatternElement;
  private readonly lines: SVGPathElement;
  private readonly step_lines: SVGPathElement;
  readonly rect: SVGRectElement;

  constructor(options: GridOptions, defs: SVGDefsElement, id: string) {
    this.options = options;
    this.pattern = svg_element('pattern', { id, patternUnits: 'userSpaceOnUse' }, defs);
    this.lines = svg_element('path', { fill: 'none', stroke: '#f0eff3' }, this.pattern);
    this.step_lines = svg_element('path', { fill: 'none', stroke: '#e9e7ee' }, this.pattern);
    this.rect = svg_element('rect', { class: 'blocklyGrid', fill: `url(#${id})`, 'pointer-events': 'none' });
    this.rect.style.willChange = 'transform';
  }

  set_color(line: string, second: string) {
    this.lines.setAttribute('stroke', line);
    this.step_lines.setAttribute('stroke', second);
  }

  set_scale(scale: number) {
    const { spacing, step } = this.options;
    const gap = spacing * scale;
    const size = gap * step;
    this.pattern.setAttribute('width', String(size));
    this.pattern.setAttribute('height', String(size));
    const cross = (at: number) => `M${at} 0V${size}M0 ${at}H${size}`;
    const between = Array.from({ length: step - 1 }, (_line, index) => cross((index + 1) * gap + 0.5));
    this.lines.setAttribute('d', between.join(''));
    this.step_lines.setAttribute('d', cross(0.5));
  }

  /** The paper is one square larger than the view and moves within that square: scrolling repaints nothing. */
  update(x: number, y: number, width: number, height: number, scale: number) {
    const size = this.options.spacing * this.options.step * scale;
    const within = (offset: number) => (((offset % size) + size) % size) - size;
    this.rect.setAttribute('width', String(width + size));
    this.rect.setAttribute('height', String(height + size));
    this.rect.style.transform = `translate(${within(x)}px, ${within(y)}px)`;
  }
}
