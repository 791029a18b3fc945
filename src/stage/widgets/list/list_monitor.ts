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

type ListParts = { card: Graphics; header: ListTitle; body: ListBody; handle: Graphics; export_icon: Sprite };

/** Shows a list on the stage: a coloured card with a title and the values. Its handle changes how many fit. */
export class ListMonitor extends DraggableWidget {
  /** Not before somebody sees it: a project may have thousands of lists, most of them hidden or below others. */
  private parts?: ListParts;
  private readonly options: ListMonitorOptions;
  private is_export_icon_visible = false;
  private has_values: boolean;

  constructor(id: string, options: ListMonitorOptions, app: StageApp) {
    super(id, app);
    this.options = { ...options, offset: { ...options.offset } };
    this.has_values = Boolean(options.get_values()?.length);
    this.add_listener('drag_end', () =>
      app.events.fire('list:drag_end', { target_id: id, data: { position: this.get_position() } }),
    );
    this.set_position(options.position.x, options.position.y);
    this.paint();
  }

  make_parts() {
    if (this.parts) return;
    const { options, app } = this;
    this.parts = {
      card: new Graphics(),
      header: new ListTitle(MIN_BODY.width - HEADER_MARGIN),
      body: new ListBody(options.blank_text, (event, on_move) =>
        this.follow(
          event,
          (_, moved) => on_move(moved),
          () => {},
        ),
      ),
      handle: scale_handle(),
      export_icon: new Sprite({ y: HEADER_TOP, eventMode: 'static', cursor: 'pointer' }),
    };
    const { card, header, body, handle, export_icon } = this.parts;
    this.container.addChild(card, header.container, body.container, export_icon, handle);
    header.container.y = HEADER_TOP;
    body.container.position.set(PADDING, BODY_TOP);
    header.set_prefix(options.prefix);
    header.set_title(options.title);
    if (options.title_icon) header.set_icon(options.title_icon, () => app.render());
    export_icon.visible = this.is_export_icon_visible;
    void show_icon(export_icon, 'list_export', 24, () => app.render());
    this.listen(this.parts);
    this.update_values();
    this.paint();
  }

  private listen({ handle, export_icon }: ListParts) {
    const { events } = this.app;
    const target_id = this.id;
    on_press(handle, (event) =>
      this.follow(
        event,
        ({ x, y }) => {
          const room = this.get_room();
          this.set_offset({
            x: Math.min(x - this.container.x - HANDLE.x, room.width - MIN_BODY.width - 2 * PADDING),
            y: Math.min(y - this.container.y - HANDLE.y, room.height - MIN_LIST_HEIGHT),
          });
        },
        () => events.fire('list_scale_btn:drag_end', { target_id, data: { offset: { ...this.options.offset } } }),
      ),
    );
    export_icon.on('pointertap', () => events.fire('list_export_icon:selected', { target_id, data: undefined }));
  }

  override get_size(): Size {
    const { width, height } = this.get_body_size();
    return { width: width + 2 * PADDING, height: height + PADDING + BODY_TOP };
  }

  private get_body_size(): Size {
    const { offset } = this.options;
    return { width: MIN_BODY.width + offset.x, height: MIN_BODY.height + offset.y };
  }

  /** With values, the height is one of whole rows. */
  set_offset({ x, y }: Point) {
    this.options.offset = { x: Math.max(x || 0, 0), y: Math.max(y || 0, 0) };
    this.paint();
  }

  set_title(text: string) {
    this.options.title = text;
    this.parts?.header.set_title(text);
    this.place_header();
  }

  set_title_prefix(text: string) {
    this.options.prefix = text;
    this.parts?.header.set_prefix(text);
    this.place_header();
  }

  set_blank_text(text: string) {
    this.options.blank_text = text;
    this.parts?.body.set_blank_text(text);
    this.paint();
  }

  set_bg_color(color: number) {
    this.options.bg_color = color;
    this.paint();
  }

  set_export_icon_visible(visible: boolean) {
    this.is_export_icon_visible = visible;
    if (this.parts) this.parts.export_icon.visible = visible;
  }

  update_values(values = this.options.get_values()) {
    const has_values = Boolean(values?.length);
    this.parts?.body.show_values(values);
    if (has_values === this.has_values) return;
    this.has_values = has_values;
    this.paint();
  }

  private place_header() {
    const header = this.parts?.header;
    if (header) header.container.x = (this.get_size().width - header.get_width()) / 2;
  }

  private paint() {
    const { offset, bg_color } = this.options;
    if (this.has_values) offset.y -= offset.y % ROW_HEIGHT;
    // Those that it pushes aside would slip below it while the hand resizes it.
    if (!this.is_dragging()) this.emit('change', { size: this.get_size() });
    if (!this.parts) return;
    const { card, header, body, handle, export_icon } = this.parts;
    const body_size = this.get_body_size();
    const { width, height } = this.get_size();
    card.clear().roundRect(0, 0, width, height, 20).fill(bg_color).stroke({ width: 2, color: '#ccc' });
    body.set_size(body_size);
    header.set_max_width(body_size.width - HEADER_MARGIN);
    this.place_header();
    export_icon.x = body_size.width - 14;
    handle.position.set(HANDLE.x + offset.x, HANDLE.y + offset.y);
  }
}
