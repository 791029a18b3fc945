import type { Container } from 'pixi.js';
import type { Size } from '#document/project_document.ts';
import { ErrorMsg } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import { ListMonitor, type ListMonitorOptions } from './list/list_monitor.ts';
import { places_in_view } from './places_in_view.ts';
import { TimerWidget } from './timer_widget.ts';
import { VariableMonitor, type VariableMonitorOptions } from './variable_monitor.ts';

/** The stage has room for half as many. Those below others are not drawn: each takes as long as an actor. */
const MOST_DRAWN = 400;
/** Large ones take longer. Below so many stages full of monitors nothing is seen. */
const MOST_LAYERS = 6;

/** The monitors of variables and lists, and above them the timer. */
export class DataWidgetContainer {
  readonly container: Container;
  private readonly app: StageApp;
  /** In the order in which they were added. */
  private readonly monitors = new Map<string, VariableMonitor | ListMonitor>();
  private timer?: TimerWidget;
  private timer_unit = '秒';
  private blank_text = '空';
  private is_in_place = true;

  constructor(app: StageApp) {
    this.app = app;
    this.container = app.root.addChild(app.monitor_container);
    app.events.add_listener('stage:resize', this.on_resize);
    this.container.onRender = this.keep_in_view;
  }

  private readonly on_resize = () => {
    for (const monitor of this.monitors.values()) if (monitor instanceof VariableMonitor) monitor.refit();
    this.place_soon();
  };

  /** Once for all changes until the next frame: a project may bring hundreds of monitors. */
  private readonly place_soon = () => {
    this.is_in_place = false;
  };

  /** Only the drawing moves: on a stage of the old shape the widgets stand where they stood. */
  private readonly keep_in_view = () => {
    if (this.is_in_place) return;
    const widgets = [...this.monitors.values(), ...(this.timer ? [this.timer] : [])];
    const shown = widgets.filter((widget) => widget.get_visible() && !widget.is_dragging());
    // To measure them takes long, too.
    for (const { container } of shown.splice(0, shown.length - MOST_DRAWN)) container.culled = true;
    const boxes = shown.map((widget) => ({ ...widget.get_position(), ...widget.get_size() }));
    for (const [i, place] of places_in_view(boxes, this.app).entries()) shown[i]?.show_at(place);
    this.draw_upper(shown, boxes);
    this.is_in_place = true;
  };

  private draw_upper(shown: (VariableMonitor | ListMonitor | TimerWidget)[], sizes: Size[]) {
    const { width: stage_width, height: stage_height } = this.app;
    let room = MOST_LAYERS * stage_width * stage_height;
    for (const [i, widget] of [...shown.entries()].reverse()) {
      const { width, height } = sizes[i] as Size;
      const is_drawn = room > 0;
      widget.container.culled = !is_drawn;
      if (is_drawn && widget instanceof ListMonitor) widget.make_parts();
      // A project may name any size, also one that is no number.
      room -= width * Math.min(height, stage_height) || 0;
    }
  }

  load_variable(id: string, options: VariableMonitorOptions): VariableMonitor {
    return this.get_variable(id) ?? this.add(new VariableMonitor(id, options, this.app));
  }

  load_list(id: string, options: Omit<ListMonitorOptions, 'blank_text'>): ListMonitor {
    return this.get_list(id) ?? this.add(new ListMonitor(id, { ...options, blank_text: this.blank_text }, this.app));
  }

  set_blank_text(text: string) {
    this.blank_text = text;
    for (const monitor of this.monitors.values()) if (monitor instanceof ListMonitor) monitor.set_blank_text(text);
  }

  private add<Monitor extends VariableMonitor | ListMonitor>(monitor: Monitor): Monitor {
    this.monitors.set(monitor.id, monitor);
    this.container.addChildAt(monitor.container, this.monitors.size - 1);
    monitor.add_listener('change', this.place_soon);
    this.place_soon();
    return monitor;
  }

  get_monitor(id: string) {
    return this.monitors.get(id);
  }

  get_variable(id: string) {
    const monitor = this.monitors.get(id);
    return monitor instanceof VariableMonitor ? monitor : undefined;
  }

  get_list(id: string) {
    const monitor = this.monitors.get(id);
    return monitor instanceof ListMonitor ? monitor : undefined;
  }

  destroy_monitor(id: string): ErrorMsg | undefined {
    const monitor = this.monitors.get(id);
    if (!monitor) return new ErrorMsg(`Cannot find variable ${id}.`);
    this.monitors.delete(id);
    monitor.destroy();
    this.place_soon();
    return undefined;
  }

  destroy_all_widgets() {
    // Taken out one by one, each would move all others up.
    this.container.removeChildren();
    for (const monitor of this.monitors.values()) monitor.destroy();
    this.monitors.clear();
    if (this.timer) this.container.addChild(this.timer.container);
  }

  /** All monitors, where they are shown, in the order in which they were added. */
  get_data_widgets() {
    this.keep_in_view();
    return [...this.monitors.values()];
  }

  get_latest_data_widget() {
    return this.get_data_widgets().at(-1);
  }

  /** Made when it is first asked for, and hidden until somebody shows it. */
  get_timer() {
    if (!this.timer) {
      this.timer = new TimerWidget(this.app);
      this.timer.set_unit(this.timer_unit);
      this.timer.add_listener('change', this.place_soon);
      this.container.addChild(this.timer.container);
    }
    return this.timer;
  }

  set_timer_unit(text: string) {
    this.timer_unit = text;
    this.timer?.set_unit(text);
  }

  is_timer_visible() {
    return this.timer?.get_visible() ?? false;
  }

  /** Back to how it is while the project is edited. */
  reset_timer() {
    this.timer?.set_time('0.00');
    this.timer?.set_draggable(true);
    this.timer?.set_scale_btn_visible(true);
  }

  remove_timer() {
    this.timer?.destroy();
    this.timer = undefined;
    this.place_soon();
  }
}
