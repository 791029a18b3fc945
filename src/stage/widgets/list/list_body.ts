import { CanvasTextMetrics, Container, type FederatedPointerEvent, Graphics, type Text, TextStyle } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import { list_item_text } from '#document/list_item_text.ts';
import type { Point, Size } from '#document/project_document.ts';
import { on_press } from '../draggable_widget.ts';
import { text_style, widget_text } from '../widget_text.ts';
import { ListRow, ROW_FONT, ROW_HEIGHT } from './list_row.ts';
import { bar_position, can_scroll, first_at_bar, type ListWindow, scrolled_to } from './list_scroll.ts';

const RADIUS = 10;
const BAR = { width: 5, height: 112, top: 10, right: 10, free_below: 38 };
/** The stage has room for fewer. The height comes with the project, which may say anything. */
const MOST_ROWS = 100;
const row_style = new TextStyle(text_style(ROW_FONT));

/** Follows a press inside the body: each move tells how far the pointer is from it. */
type FollowPress = (event: FederatedPointerEvent, on_move: (moved: Point) => void) => void;

/** The numbered values of a list, to scroll through. Only the rows that show cost anything, however long the list is. */
export class ListBody {
  private readonly background = new Graphics({ eventMode: 'static' });
  private readonly blank_text: Text;
  private readonly row_container = new Container({ eventMode: 'none' });
  private readonly bar = new Graphics({ label: 'list_scroll', eventMode: 'static' });
  readonly container: Container;
  private readonly rows: ListRow[] = [];
  private readonly follow: FollowPress;
  private values: readonly unknown[] = [];
  private is_known = true;
  private window: ListWindow = { first: 0, rows: 0, count: 0 };
  private size: Size = { width: 0, height: 0 };

  /** `blank_text` stands in the place of values while there are none. */
  constructor(blank_text: string, follow: FollowPress) {
    this.follow = follow;
    this.blank_text = widget_text(blank_text, { ...ROW_FONT, fontSize: 16, fill: '#43372E' });
    this.container = new Container({ children: [this.background, this.blank_text, this.row_container, this.bar] });
    this.blank_text.y = 10;
    this.bar.roundRect(0, 0, BAR.width, BAR.height, BAR.width / 2).fill({ color: '#A3AEBF', alpha: 0.3 });
    on_press(this.background, (event) => this.drag(event, this.first_after_rows));
    on_press(this.bar, (event) => this.drag(event, this.first_after_bar));
  }

  set_blank_text(text: string) {
    this.blank_text.text = text;
  }

  private drag(event: FederatedPointerEvent, first_after: (start: ListWindow, moved_y: number) => number) {
    const start = this.window;
    if (!can_scroll(start)) return;
    this.follow(event, ({ y }) => this.scroll_to(first_after(start, y)));
  }

  /** Pulling the rows down shows earlier values. */
  private readonly first_after_rows = ({ first }: ListWindow, moved_y: number) =>
    first - Math.trunc(moved_y / ROW_HEIGHT);

  private readonly first_after_bar = (start: ListWindow, moved_y: number) => {
    const range = this.get_bar_range();
    return first_at_bar(this.window, clamp(bar_position(start, range) + moved_y, 0, range), range);
  };

  private get_bar_range() {
    return this.size.height - BAR.height - BAR.free_below;
  }

  set_size(size: Size) {
    this.size = size;
    const count = Math.min(Math.floor(size.height / ROW_HEIGHT), MOST_ROWS);
    while (this.rows.length < count) {
      const row = new ListRow(this.rows.length * ROW_HEIGHT);
      this.rows.push(row);
      this.row_container.addChild(row.container);
    }
    for (const row of this.rows.splice(count)) row.container.destroy({ children: true });
    this.blank_text.x = (size.width - this.blank_text.width) / 2;
    this.bar.x = size.width - BAR.right;
    this.window.rows = count;
    this.draw_background();
    this.scroll_to(this.window.first);
  }

  /** Without values it is not known whether the list is empty. */
  show_values(known_values: readonly unknown[] | undefined) {
    const values = known_values ?? [];
    this.is_known = known_values !== undefined;
    const is_other_kind = (values.length === 0) !== (this.values.length === 0);
    this.values = values;
    this.window = { ...this.window, count: values.length };
    if (is_other_kind) this.draw_background();
    this.scroll_to(this.window.first);
  }

  private scroll_to(first: number) {
    const before = this.window.first;
    this.window = scrolled_to(this.window, first);
    if (this.window.first !== before) this.draw_background();
    const { rows, count } = this.window;
    const order_width = this.width_of(String(Math.min(this.window.first + rows, count)));
    for (const [i, row] of this.rows.entries()) {
      const index = this.window.first + i;
      row.container.visible = index < count;
      if (index < count) row.show(index + 1, list_item_text(this.values[index]), this.size.width, order_width);
    }
    this.blank_text.visible = count === 0 && this.is_known;
    this.bar.visible = can_scroll(this.window);
    this.background.label = this.bar.visible ? 'list_scroll' : '';
    this.bar.y = BAR.top + bar_position(this.window, this.get_bar_range());
  }

  private width_of(order: string) {
    return CanvasTextMetrics.measureText(order, row_style).width;
  }

  /** Every second value has a stripe, which moves with it. */
  private draw_background() {
    const { width, height } = this.size;
    this.background.clear().roundRect(0, 0, width, height, RADIUS).fill('#fff');
    if (!this.values.length) return;
    for (let row = 0; row < this.window.rows; row++) {
      if ((this.window.first + row) % 2 === 0) continue;
      const top = row * ROW_HEIGHT;
      // The outer corners of the first and the last row are round.
      const square_top = row === 0 ? RADIUS : 0;
      const square_bottom = row === this.window.rows - 1 ? RADIUS : 0;
      if (square_top || square_bottom) this.background.roundRect(0, top, width, ROW_HEIGHT, RADIUS).fill('#F4F5F7');
      this.background.rect(0, top + square_top, width, ROW_HEIGHT - square_top - square_bottom).fill('#F4F5F7');
    }
  }
}
