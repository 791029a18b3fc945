import { Container } from 'pixi.js';
import { EllipsisText } from '../ellipsis_text.ts';
import { widget_text } from '../widget_text.ts';

export const ROW_HEIGHT = 45;
export const ROW_FONT = {
  fontFamily: ['STHeitiSC-Medium', 'Microsoft YaHei'],
  fontSize: 17.5,
  fontWeight: 'bold',
} as const;
const ORDER_MARGIN = 5;
const VALUE_MARGIN = 15;
const VALUE_PADDING = 45;

/** A numbered value of a list. */
export class ListRow {
  private readonly order = widget_text('', { ...ROW_FONT, fill: '#0000007f' });
  private readonly value = new EllipsisText(widget_text('', { ...ROW_FONT, fill: '#43372E' }), 0);
  readonly container = new Container({ children: [this.order, this.value.text] });

  constructor(y: number) {
    this.container.y = y;
  }

  /** The number counts from 1. */
  show(order: number, value: string, width: number, order_width: number) {
    if (this.order.text !== String(order)) this.order.text = String(order);
    this.value.set_max_width(width - 10 - VALUE_PADDING - order_width);
    this.value.set_text(value);
    this.order.position.set(ORDER_MARGIN, (ROW_HEIGHT - this.order.height) / 2);
    this.value.text.position.set(ORDER_MARGIN + VALUE_MARGIN + order_width, (ROW_HEIGHT - this.value.text.height) / 2);
  }
}
