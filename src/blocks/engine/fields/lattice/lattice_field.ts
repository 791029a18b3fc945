import { open_field_popup, place_beside } from '#blocks/definitions/building/field_editors.ts';
import { create_svg_element } from '#blocks/definitions/building/option_icons.ts';
import { Field } from '#plyk';
import { type LatticeImage, read_image, SIDE, write_image } from './lattice_image.ts';

type LatticeArgument = { mode?: string; lattice?: string; presets?: () => LatticeImage[] };

/** The dark board under the lights. */
const BOARD = { width: 33, height: 32 };
/** From the board's corner to the first light. */
const INSET = [2.5, 2] as const;
/** The frame that says: choose from a list. */
const FRAME = { width: 50, height: 36 };
/** From one light to the next. */
const STEP = 6;

/** The lights that are on, or off, as one path. */
const draw_lights = (value: number[], state: number) =>
  value
    .map((lit, index) => (lit === state ? `M${(index % SIDE) * STEP} ${Math.floor(index / SIDE) * STEP}h4v4h-4z` : ''))
    .join('');

/** An image for a board's lights: one of the ready ones ("preset"), or one's own. */
export class LatticeField extends Field {
  override field_type = 'field_lattice';
  readonly mode: 'preset' | 'custom';
  private readonly presets: () => LatticeImage[];
  private lights: SVGElement[] = [];

  constructor({ mode, lattice = '', presets = () => [] }: LatticeArgument) {
    super(lattice.replace(/\s/g, ''));
    this.mode = mode === 'preset' ? 'preset' : 'custom';
    this.presets = presets;
  }

  /** An image says nothing in the text of a block. */
  override get_text() {
    return '';
  }

  override measure() {
    const size = this.mode === 'preset' ? FRAME : BOARD;
    return { shape: 'icon', ...size } as const;
  }

  override init() {
    const is_preset = this.mode === 'preset';
    const corner = is_preset ? 2 : 0;
    const look = { fill: is_preset ? 'rgba(0,0,0,0.8)' : 'rgba(0,0,0,0.6)', style: 'cursor:pointer' };
    const board = { class: 'blocklyFieldRect', x: corner, y: corner, rx: 4, ...BOARD, ...look };
    this.border_rect = create_svg_element('rect', board) as SVGRectElement;
    const transform = `translate(${corner + INSET[0]} ${corner + INSET[1]})`;
    this.lights = ['rgba(255,255,255,0.10)', '#FE2F59'].map((fill) =>
      create_svg_element('path', { fill, transform, 'pointer-events': 'none' }),
    );
    const frame = create_svg_element('rect', { ...FRAME, rx: 4, fill: 'rgba(255,255,255,0.2)' });
    const arrow = create_svg_element('path', {
      class: 'blocklyDropdownArrow',
      fill: 'none',
      stroke: '#fff',
      d: 'M38.5 16l4 4 4-4',
    });
    this.svg_group = create_svg_element(
      'g',
      { class: 'lattice_group' },
      ...(is_preset ? [frame, this.border_rect, arrow] : [this.border_rect]),
      ...this.lights,
    ) as SVGGElement;
  }

  protected override render_() {
    this.move_group();
    const { value } = read_image(this.get_value());
    this.lights.forEach((path, state) => {
      path.setAttribute('d', draw_lights(value, state));
    });
  }

  override is_clickable() {
    return true;
  }

  override show_editor() {
    const option = this.presets().map((image): [string, string] => [image.title, write_image(image)]);
    open_field_popup(this, { type: `${this.mode}_lattice`, option }, place_beside);
  }
}
