import { CanvasTextMetrics, Container, Graphics, Sprite } from 'pixi.js';
import { loaded_fonts } from '#assets/resources/font_loader.ts';
import type { Point, Size } from '#document/project_document.ts';
import type { StageApp } from '../core/stage_app.ts';
import { fit_text, seen_part } from './fit_text.ts';
import { load_variable_font_by_condition, MONITOR_FONT } from './monitor_font.ts';
import { MonitorTheme, monitor_looks } from './monitor_looks.ts';
import { ResizableWidget } from './resizable_widget.ts';
import { show_icon } from './stage_icons.ts';
import { widget_text } from './widget_text.ts';

const FONT = { fontFamily: ['NotoSansCJKsc-Medium', 'NotoSansCJKsc'], fontSize: 18 };
/** What a look needs beside its texts, at most. */
const FRAME = 110;
const MIN_VALUE_WIDTH = 300;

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

/** Shows the value of a variable on the stage. */
export class VariableMonitor extends ResizableWidget {
  private readonly background = new Graphics();
  private readonly icon = new Sprite();
  private readonly prefix = widget_text('', { ...FONT, fill: '#523939' });
  private readonly variable_name = widget_text('', { ...FONT, fill: '#fff' });
  private readonly value = widget_text('', { ...FONT, fill: '#000' });
  protected readonly body = new Container({
    children: [this.background, this.icon, this.prefix, this.variable_name, this.value],
  });
  private readonly value_font = this.value.style.fontFamily;
  private theme: MonitorTheme;
  private full_value: string;
  private size: Size = { width: 0, height: 0 };

  constructor(id: string, options: VariableMonitorOptions, app: StageApp) {
    super(id, app);
    this.container.addChild(this.body);
    this.background.context.batchMode = 'batch';
    this.theme = options.theme;
    this.full_value = options.value;
    this.variable_name.text = seen_part(options.variable_name);
    this.prefix.text = seen_part(options.prefix);
    this.set_theme(options.theme, options.icon);
    this.add_handle();
    this.set_scale(options.scale);
    this.set_position(options.position.x, options.position.y);
    this.add_listener('drag_end', () =>
      app.events.fire('variable:drag_end', { target_id: id, data: { position: this.get_position() } }),
    );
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
    const { x, y } = this.get_scale();
    return { width: this.size.width * x, height: this.size.height * y };
  }

  set_theme(theme: MonitorTheme, icon?: string) {
    this.theme = theme;
    if (icon) void show_icon(this.icon, icon, monitor_looks[theme].icon_size, () => this.app.render());
    this.style_value();
    if (theme === MonitorTheme.ICON && !loaded_fonts.has(MONITOR_FONT)) void this.restyle_when_font_arrives();
  }

  /** The font is named only once it is there: the renderer keeps what it has measured under a font's name. */
  private style_value() {
    const has_font = this.theme === MonitorTheme.ICON && loaded_fonts.has(MONITOR_FONT);
    const fontFamily = [...(has_font ? [MONITOR_FONT] : []), this.value_font].flat();
    this.value.style = { fontFamily, ...monitor_looks[this.theme].value_style };
    this.value.text = this.fit_value();
    this.paint();
  }

  private async restyle_when_font_arrives() {
    await load_variable_font_by_condition().catch((error) => console.warn('The font could not be loaded', error));
    if (this.container.destroyed) return;
    this.style_value();
    this.app.render();
  }

  override set_scale(scale: number) {
    super.set_scale(scale);
    this.write('value', this.fit_value());
  }

  set_value(text: string) {
    this.full_value = text;
    this.write('value', this.fit_value());
  }

  /** No wider than the stage: a text is drawn into one texture, and those have a largest size. */
  private fit_value() {
    const width_of = (text: string) => CanvasTextMetrics.measureText(text, this.value.style).width;
    const scale = this.get_scale().x || 1;
    const prefix_width = this.prefix.text ? this.prefix.width : 0; // measuring nothing takes as long as a word
    const room = this.app.width / scale - prefix_width - this.variable_name.width - FRAME;
    return fit_text(this.full_value, Math.max(room, MIN_VALUE_WIDTH / scale), width_of);
  }

  set_variable_name(text: string) {
    this.write('variable_name', seen_part(text));
  }

  set_prefix(text: string) {
    this.write('prefix', seen_part(text));
  }

  private write(part: 'value' | 'variable_name' | 'prefix', text: string) {
    if (this[part].text === text) return;
    const { width } = this[part];
    this[part].text = text;
    if (this[part].width !== width) this.paint();
  }

  private paint() {
    const { background, icon, prefix, variable_name, value } = this;
    this.size = monitor_looks[this.theme].layout({ background, icon, prefix, name: variable_name, value });
    this.place_handle();
    this.emit('change', { size: this.get_size() });
  }
}
