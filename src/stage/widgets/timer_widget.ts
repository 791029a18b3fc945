import { Container, Graphics } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';
import { ResizableWidget } from './resizable_widget.ts';
import { widget_text } from './widget_text.ts';

const FONT = { fontFamily: ['NotoSansCJKsc-Medium', 'NotoSansCJKsc'], fontWeight: '900', fill: '#6B3C3C' } as const;
const MAX_LENGTH = 500;

/** The alarm clock that shows the program's timer. */
export class TimerWidget extends ResizableWidget {
  private readonly clock = new Graphics();
  private readonly time = widget_text('0.00', { ...FONT, fontSize: 30 });
  private readonly unit = widget_text('秒', { ...FONT, fontSize: 18 });
  protected readonly body = new Container({ label: 'timer', children: [this.clock, this.time, this.unit] });

  constructor(app: StageApp) {
    super('timer', app);
    this.container.visible = false;
    this.container.addChild(this.body);
    this.draw();
    this.add_handle();
    this.add_listener('drag_end', () => app.events.fire('timer:drag_end', { position: this.get_position() }));
  }

  protected on_scaled(scale: number) {
    this.app.events.fire('timer_scale_btn:drag_end', scale);
  }

  protected get_body_size() {
    return { width: this.time.width + this.unit.width + 32, height: this.time.height + 26 };
  }

  protected get_handle_inset() {
    return { x: 6, y: 6 };
  }

  override get_size() {
    const { width, height } = this.get_body_size();
    const { x, y } = this.get_scale();
    return { width: width * x, height: height * y };
  }

  set_time(text: string) {
    const shown = text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}...` : text;
    this.change(() => {
      this.time.text = shown;
    });
  }

  set_unit(text: string) {
    this.change(() => {
      this.unit.text = text;
    });
  }

  private change(write: () => void) {
    const { width } = this.get_body_size();
    write();
    if (this.get_body_size().width === width) return;
    this.draw();
    this.place_handle();
    this.emit('change', { size: this.get_size() });
  }

  private draw() {
    const { width, height } = this.get_body_size();
    this.time.position.set(16, 13);
    this.unit.position.set(16 + this.time.width + 3, 21);
    this.clock
      .clear()
      .roundRect(-3, -3, width + 7, height + 6, 21)
      .fill({ color: '#000', alpha: 0.08 })
      .rect(width / 2 - 35, -4, 70, 2)
      .fill('#F9AF4B')
      .rect(width / 2 - 40, height + 1, 25, 2)
      .rect(width / 2 + 15, height + 1, 25, 2)
      .fill('#5A2727')
      .roundRect(-2, -2, width + 4, height + 4, 20)
      .fill('#fff')
      .roundRect(-1, -1, width + 2, height + 2, 20)
      .fill('#F9AF4B')
      .roundRect(0, 0, width, height, 20)
      .fill('#FBCF58')
      .rect(0, 24, width, 3)
      .rect(0, 30, width, 3)
      .rect(0, 36, width, 3)
      .fill('#FF6B5F')
      .roundRect(8, 8, width - 16, this.time.height + 10, 11)
      .fill('#fff');
  }
}
