import { type RowItem, SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { page_hooks } from '../page_hooks.ts';
import { gen_uid } from '../utils/uid.ts';
import { Field } from './field.ts';

type FieldImageOptions = { src: string; width?: number | string; height?: number | string; alt?: string };

/** An image on a block. */
export class FieldImage extends Field {
  override field_type = 'FieldImage';
  override serializable = false;
  override is_image = true;
  readonly src: string;
  readonly width: number;
  readonly height: number;
  protected image: SVGElement | undefined;

  constructor({ src, width = 0, height = 0, alt = '' }: FieldImageOptions) {
    super(alt);
    this.src = src;
    this.width = Number(width) || 0;
    this.height = Number(height) || 0;
  }

  get_img_scale() {
    return page_hooks.get_image_scale(this.source_block);
  }

  override measure(): RowItem {
    const scale = this.get_img_scale();
    return { shape: 'icon', width: this.width * scale, height: this.height * scale };
  }

  override init() {
    // As with texts, a press is for what lies below.
    this.svg_group = svg_element('g', { 'pointer-events': 'none' });
    // A URL that begins with "#" names a symbol of the page, which can take on colours.
    this.image = svg_element(this.src.startsWith('#') ? 'use' : 'image', { href: this.src }, this.svg_group);
  }

  protected override render_() {
    this.move_group();
    this.image?.setAttribute('width', String(this.size_.width));
    this.image?.setAttribute('height', String(this.size_.height));
  }
}

type FieldIconOptions = {
  src: string;
  width?: number;
  height?: number;
  opt_alt?: string;
  opt_is_head?: boolean;
};

/** The image on the disc of a head. */
const SIGN = 22;

/** The head image of a hat. */
export class FieldIcon extends FieldImage {
  override field_type = 'FieldIcon';
  readonly is_head: boolean;
  private sign: SVGRectElement | undefined;

  constructor({ src, width = 38, height = 38, opt_alt = '', opt_is_head = false }: FieldIconOptions) {
    super({ src, width, height, alt: opt_alt });
    this.is_head = opt_is_head;
  }

  override measure(): RowItem {
    return { shape: 'icon', width: SIZE.head_icon, height: SIZE.head_icon };
  }

  /** A white disc, out of which the image is cut: so the same white images serve heads and texts. */
  override init() {
    super.init();
    if (!this.is_head || !this.svg_group) return;
    this.svg_group.classList.add('blockly_head_icon_wrapper');
    const middle = SIZE.head_icon / 2;
    const disc = svg_element('circle', { cx: middle, cy: middle, r: middle, fill: '#fff' });
    const mask = svg_element('mask', { id: gen_uid() });
    mask.append(...this.svg_group.childNodes);
    const place = { x: 0, y: 0, width: SIZE.head_icon, height: SIZE.head_icon, mask: `url(#${mask.id})` };
    this.svg_group.append(disc, mask);
    this.sign = svg_element('rect', place, this.svg_group);
  }

  protected override render_() {
    super.render_();
    if (!this.sign) return;
    this.sign.setAttribute('fill', this.colours.fill);
    for (const side of ['width', 'height']) this.image?.setAttribute(side, String(SIGN));
    for (const place of ['x', 'y']) this.image?.setAttribute(place, String((SIZE.head_icon - SIGN) / 2));
  }
}
