import { Field } from '../field.ts';

export type FieldImageOptions = { src: string; width?: number | string; height?: number | string; alt?: string };

/** A picture on a block. */
export class FieldImage extends Field {
  override field_type = 'FieldImage';
  override serializable = false;
  readonly src: string;
  readonly width: number;
  readonly height: number;

  constructor({ src, width = 0, height = 0, alt = '' }: FieldImageOptions) {
    super(alt);
    this.src = src;
    this.width = Number(width) || 0;
    this.height = Number(height) || 0;
  }

  /** The editor enlarges the pictures of some blocks. */
  get_img_scale() {
    return 1;
  }
}

export type FieldIconOptions = {
  src: string;
  width?: number;
  height?: number;
  opt_alt?: string;
  opt_is_head?: boolean;
};

/** The head picture of a hat. */
export class FieldIcon extends FieldImage {
  override field_type = 'FieldIcon';
  readonly is_head: boolean;

  constructor({ src, width = 38, height = 38, opt_alt = '', opt_is_head = false }: FieldIconOptions) {
    super({ src, width, height, alt: opt_alt });
    this.is_head = opt_is_head;
  }
}
