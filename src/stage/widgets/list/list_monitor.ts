import { Graphics, Sprite } from 'pixi.js';
import type { Point, Size } from '#document/project_document.ts';
import type { StageApp } from '#stage/core/stage_app.ts';
import { DraggableWidget, on_press } from '../draggable_widget.ts';
import { scale_handle } from '../scale_handle.ts';
import { show_icon } from '../stage_icons.ts';
import { ListBody } from './list_body.ts';
import { ROW_HEIGHT } from './list_row.ts';
import { ListTitle } from './list_title.ts';

const MIN_BODY: Size = { width: 170, height: 4 * ROW_HEIGHT };
const PADDING = 8;
const BODY_TOP = PADDING + 50;
export const MIN_LIST_HEIGHT = MIN_BODY.height + PADDING + BODY_TOP;
const HEADER_TOP = 12;
const HEADER_MARGIN = 32;
/** Where the handle stands at the smallest size. */
const HANDLE: Point = { x: 163, y: 215 };

export type ListMonitorOptions = {
  title: string;
  /** The owner's name and "·", or nothing for a global list. */
  prefix: string;
  /** The list as the project or the running program has it. Nothing for a cloud list that no run has fetched yet. */
  get_values(): readonly unknown[] | undefined;
  /** What an empty list says. */
  blank_text: string;
  /** A name of the stage's icons. */
  title_icon?: string;
  /** The upper left corner, with y up. */
  position: Point;
  /** How much larger than the smallest size it is. */
  offset: Point;
  bg_color: number;
};

/** Shows a list on the stage: a coloured card with a title and the values. Its handle changes how many fit. */
export class ListMonitor extends DraggableWidget {
  private readonly card = new Graphics();
  private readonly header = new ListTitle(MIN_BODY.width - HEADER_MARGIN);
  private readonly body: ListBody;
  private readonly handle = scale_handle();
  private readonly export_icon = new Sprite({ y: HEADER_TOP, eventMode: 'static', cursor: 'pointer', visible: false });
  private readonly get_values: ListMonitorOptions['get_values'];
  private has_values = false;
  private bg_color: number;
  private offset: Point;

  constructor(id: string, options: ListMonitorOptions, app: StageApp) {
    super(id, app);
    this.get_values = options.get_values;
    this.bg_color = options.bg_color;
    this.offset = { ...options.offset };
    this.body = new ListBody(options.blank_text, (event, on_move) =>
      this.follow(
        event,
        (_, moved) => on_move(moved),
        () => {},
      ),
    );
    this.container.addChild(this.card, this.header.container, this.body.container, this.export_icon, this.handle);
    this.header.container.y = HEADER_TOP;
    this.body.container.position.set(PADDING, BODY_TOP);
    this.header.set_prefix(options.prefix);
    this.header.set_title(options.title);
    if (options.title_icon) this.header.set_icon(options.title_icon, () => app.render());
    void show_icon(this.export_icon, 'list_export', 24, () => app.render());
    this.listen();
    this.set_position(options.position.x, options.position.y);
    this.update_values();
    this.paint();
  }

  private listen() {
    const { events } = this.app;
    const target_id = this.id;
    this.add_listener('drag_end', () =>
      events.fire('list:drag_end', { target_id, data: { position: this.get_position() } }),
    );
    on_press(this.handle, (event) =>
      this.follow(
        event,
        ({ x, y }) => this.set_offset({ x: x - this.container.x - HANDLE.x, y: y - this.container.y - HANDLE.y }),
        () => events.fire('list_scale_btn:drag_end', { target_id, data: { offset: { ...this.offset } } }),
      ),
    );
    this.export_icon.on('pointertap', () => events.fire('list_export_icon:selected', { target_id, data: undefined }));
  }

  override get_size(): Size {
    const { width, height } = this.get_body_size();
    return { width: width + 2 * PADDING, height: height + PADDING + BODY_TOP };
  }

  private get_body_size(): Size {
    return { width: MIN_BODY.width + this.offset.x, height: MIN_BODY.height + this.offset.y };
  }

  /** With values, the height is one of whole rows. */
  set_offset({ x, y }: Point) {
    this.offset = { x: Math.max(x || 0, 0), y: Math.max(y || 0, 0) };
    this.paint();
  }

  set_title(text: string) {
    this.header.set_title(text);
    this.place_header();
  }

  set_title_prefix(text: string) {
    this.header.set_prefix(text);
    this.place_header();
  }

  set_bg_color(color: number) {
    this.bg_color = color;
    this.paint();
  }

  set_export_icon_visible(visible: boolean) {
    this.export_icon.visible = visible;
  }

  update_values(values = this.get_values()) {
    const has_values = Boolean(values?.length);
    this.body.show_values(values);
    if (has_values === this.has_values) return;
    this.has_values = has_values;
    this.paint();
  }

  private place_header() {
    this.header.container.x = (this.get_size().width - this.header.get_width()) / 2;
  }

  private paint() {
    if (this.has_values) this.offset.y -= this.offset.y % ROW_HEIGHT;
    const body = this.get_body_size();
    const { width, height } = this.get_size();
    this.card.clear().roundRect(0, 0, width, height, 20).fill(this.bg_color).stroke({ width: 2, color: '#ccc' });
    this.body.set_size(body);
    this.header.set_max_width(body.width - HEADER_MARGIN);
    this.place_header();
    this.export_icon.x = body.width - 14;
    this.handle.position.set(HANDLE.x + this.offset.x, HANDLE.y + this.offset.y);
  }
}
