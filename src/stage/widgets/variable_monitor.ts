import { CanvasTextMetrics, Container, Graphics, Sprite } from 'pixi.js';
import { loaded_fonts } from '#assets/resources/font_loader.ts';
import type { Point, Size } from '#document/project_document.ts';
import type { StageApp } from '../core/stage_app.ts';
import { fit_text, seen_part } from './fit_text.ts';
import { load_variable_font_by_condition, MONITOR_FONT } from './monitor_font.ts';
import { type MonitorParts, MonitorTheme, monitor_looks } from './monitor_looks.ts';
import { ResizableWidget } from './resizable_widget.ts';
import { show_icon } from './stage_icons.ts';
import { text_style, widget_text } from './widget_text.ts';

const FONT = { fontFamily: ['NotoSansCJKsc-Medium', 'NotoSansCJKsc'], fontSize: 18 };

export type VariableMonitorOptions = {
  theme: MonitorTheme;
  /** A name of the stage's icons. */
  icon?: string;
  value: string;
  variable_name: string;
  /** The owner's name and "·", or nothing for a global variable. */
  prefix: string;
  /** The upper left corner, with y up. */
  position: Point;
  scale: number;
};

function new_parts(): MonitorParts {
  const background = new Graphics();
  background.context.batchMode = 'batch';
  return {
    background,
    icon: new Sprite(),
    prefix: widget_text('', { ...FONT, fill: '#523939' }),
    name: widget_text('', { ...FONT, fill: '#fff' }),
    value: widget_text('', { ...FONT, fill: '#000' }),
  };
}

/** Shows the value of a variable on the stage. */
export class VariableMonitor extends ResizableWidget {
  protected readonly body = new Container();
  /** Not before somebody asks for its size, as whoever draws it does: a project may have thousands of variables. */
  private parts?: MonitorParts;
  private theme: MonitorTheme;
  private icon?: string;
  private readonly texts: { prefix: string; name: string; value: string };
  private size: Size = { width: 0, height: 0 };

  constructor(id: string, options: VariableMonitorOptions, app: StageApp) {
    super(id, app);
    this.container.addChild(this.body);
    this.theme = options.theme;
    this.icon = options.icon;
    this.texts = {
      prefix: seen_part(options.prefix),
      name: seen_part(options.variable_name),
      value: options.value,
    };
    this.set_scale(options.scale);
    this.set_position(options.position.x, options.position.y);
    this.add_listener('drag_end', () =>
      app.events.fire('variable:drag_end', { target_id: id, data: { position: this.get_position() } }),
    );
  }

  private make_parts() {
    if (this.parts) return;
    this.parts = new_parts();
    const { background, icon, prefix, name, value } = this.parts;
    this.body.addChild(background, icon, prefix, name, value);
    prefix.text = this.texts.prefix;
    name.text = this.texts.name;
    this.add_handle();
    this.set_theme(this.theme, this.icon);
  }

  protected on_scaled() {
    this.app.events.fire('variable_scale_btn:drag_end', { target_id: this.id, data: { scale: this.get_scale() } });
  }

  protected get_body_size() {
    return this.size;
  }

  protected get_handle_inset() {
    return monitor_looks[this.theme].handle_inset;
  }

  override get_size(): Size {
    this.make_parts();
    const { x, y } = this.get_scale();
    return { width: this.size.width * x, height: this.size.height * y };
  }

  set_theme(theme: MonitorTheme, icon?: string) {
    this.theme = theme;
    this.icon = icon;
    if (!this.parts) return;
    if (icon) void show_icon(this.parts.icon, icon, monitor_looks[theme].icon_size, () => this.app.render());
    this.style_value(this.parts);
    if (theme === MonitorTheme.ICON && !loaded_fonts.has(MONITOR_FONT)) void this.restyle_when_font_arrives(this.parts);
  }

  /** The font is named only once it is there: the renderer keeps what it has measured under a font's name. */
  private style_value(parts: MonitorParts) {
    const has_font = this.theme === MonitorTheme.ICON && loaded_fonts.has(MONITOR_FONT);
    const fontFamily = [...(has_font ? [MONITOR_FONT] : []), text_style(FONT).fontFamily ?? []].flat();
    parts.value.style = { fontFamily, ...monitor_looks[this.theme].value_style };
    this.paint(parts);
    this.refit();
  }

  private async restyle_when_font_arrives(parts: MonitorParts) {
    await load_variable_font_by_condition().catch((error) => console.warn('The font could not be loaded', error));
    if (this.container.destroyed) return;
    this.style_value(parts);
    this.app.render();
  }

  override set_scale(scale: number) {
    super.set_scale(scale);
    this.refit();
  }

  /** What stands beside a long text, or the stage, has another size. */
  refit() {
    this.write('value');
  }

  set_value(text: string) {
    this.texts.value = text;
    this.write('value');
  }

  /**
   * No wider than the stage: a text is drawn into one texture, and those have a largest size. The end of a frame that is
   * scaled up leaves the stage before the value is cut.
   */
  private fit_value({ value }: MonitorParts) {
    const width_of = (text: string) => CanvasTextMetrics.measureText(text, value.style).width;
    const scale = this.get_scale().x;
    const frame_end = scale > 1 ? 0 : this.size.width - value.x - value.width;
    const room = this.app.width / scale - value.x - frame_end;
    return fit_text(this.texts.value, room + 1, width_of); // pulled as wide as the stage, it may miss it by a rounding
  }

  set_variable_name(text: string) {
    this.texts.name = seen_part(text);
    this.write('name');
    this.refit();
  }

  set_prefix(text: string) {
    this.texts.prefix = seen_part(text);
    this.write('prefix');
  }

  private write(part: 'value' | 'name' | 'prefix') {
    if (!this.parts) return;
    const text = part === 'value' ? this.fit_value(this.parts) : this.texts[part];
    const label = this.parts[part];
    if (label.text === text) return;
    const { width } = label;
    label.text = text;
    if (label.width !== width) this.paint(this.parts);
  }

  private paint(parts: MonitorParts) {
    this.size = monitor_looks[this.theme].layout(parts);
    this.place_handle();
    this.emit('change', { size: this.get_size() });
  }
}
