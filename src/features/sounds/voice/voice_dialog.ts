import { Container, Graphics, Rectangle, Sprite, type Ticker } from 'pixi.js';
import { on_language_change } from '#app/i18n/language_listeners.ts';
import { format_mm_ss } from '#app/utils/texts.ts';
import type { StageApp } from '#stage/core/stage_app.ts';
import { make_button } from '#stage/widgets/stage_button.ts';
import { show_icon } from '#stage/widgets/stage_icons.ts';
import { widget_text } from '#stage/widgets/widget_text.ts';
import {
  central_icons,
  counter_text,
  look_of,
  MAX_DURATION,
  theatre_message,
  type VoiceState,
  type VoiceType,
} from './voice_looks.ts';
import { player_bars, recorder_bars, VolumeBars } from './volume_bars.ts';

const MARGIN = 16;
/** With up to two lines of text. */
const BASE_HEIGHT = 254;
const LINE_HEIGHT = 26;
const TEXT_TOP = 47;
const BUTTON_SIZE = 72;
const PILL = { top: 33, width: 400, height: 50 };
/** Milliseconds between two looks of the bars and counters. */
const STEP = 120;
/** Radians in a millisecond. */
const TURN = 0.0025;
const FONT = { fontFamily: ['PingFangSC', 'Microsoft YaHei'], fontSize: 20, fill: '#000' };

const around = (width: number, height: number) => new Rectangle(-width / 2, -height / 2, width, height);

/** The panel in which a running program records the user's voice. It only draws, and reports on the stage's bus. */
export class VoiceDialog {
  private readonly app: StageApp;
  private readonly panel = new Graphics();
  private readonly close_icon = new Sprite({ anchor: 0.5 });
  private readonly close_btn = new Container({ children: [this.close_icon], hitArea: around(56, 56) });
  private readonly central_btn = new Sprite({ anchor: 0.5 });
  private readonly cancel_btn = widget_text('', { ...FONT, fontWeight: '500' });
  private readonly confirm_btn = widget_text('', { ...FONT, fontWeight: '500', fill: '#297EFF' });
  private readonly content = widget_text('', {
    ...FONT,
    lineHeight: LINE_HEIGHT,
    align: 'center',
    wordWrap: true,
    breakWords: true,
  });
  private readonly loading_icon = new Sprite({ anchor: 0.5 });
  private readonly recorder_bars = new VolumeBars(recorder_bars, BUTTON_SIZE + 40);
  private readonly player_bars = new VolumeBars(player_bars, 96);
  private readonly player_counter = widget_text('', { ...FONT, fill: '#fff' });
  private readonly player_panel = this.draw_player_panel();
  private readonly container = new Container({ label: 'voice_dialog', eventMode: 'static', visible: false });

  private type: VoiceType = 'recognition';
  private question = '';
  private state: VoiceState = 'init';
  /** Stands in the place of the state's own text. */
  private own_text?: string;
  private duration = 0;
  private state_start = 0;
  private timer?: ReturnType<typeof setInterval>;

  constructor(app: StageApp) {
    this.app = app;
    const { close_btn, central_btn, cancel_btn, confirm_btn } = this;
    this.container.addChild(this.panel, this.content, this.loading_icon, this.recorder_bars.graphics);
    this.container.addChild(this.player_panel, close_btn, central_btn, cancel_btn, confirm_btn);
    this.content.anchor.set(0.5, 0);
    for (const label of [cancel_btn, confirm_btn]) label.anchor.set(0.5);
    this.add_button(close_btn, () => 'close_btn', [0.4, 0.3]);
    this.add_button(central_btn, () => look_of(this.type, this.state).central, [1, 0.7]);
    this.add_button(cancel_btn, () => 'cancel_btn', [1, 0.7]);
    this.add_button(confirm_btn, () => 'confirm_btn', [1, 0.7]);
    void show_icon(this.close_icon, 'sound_close', 20, () => app.render());
    void show_icon(this.loading_icon, 'sound_loading', 20, () => app.render());
    app.root.addChild(this.container);
    const redraw = () => this.container.visible && this.draw();
    app.events.add_listener('stage:resize', redraw);
    on_language_change(redraw);
  }

  private add_button(button: Container, type: () => string, [alpha, lit_alpha]: [number, number]) {
    button.alpha = alpha;
    make_button(button, {
      on_click: () => this.app.events.fire('voice_dialog_btn:click', { type: type() }),
      on_light: (is_lit) => {
        button.alpha = is_lit ? lit_alpha : alpha;
      },
    });
  }

  private draw_player_panel() {
    const { width, height } = PILL;
    const pill = new Graphics().roundRect(-width / 2, -height / 2, width, height, 6);
    pill.fill('#2CDE98').stroke({ width: 2, color: '#11B87A' });
    for (const side of [-1, 1]) pill.circle(side * (this.player_bars.reach + 8), 0, 2).fill('#fff');
    this.player_counter.anchor.set(0.5);
    return new Container({ children: [pill, this.player_bars.graphics, this.player_counter] });
  }

  /** The question stands above the first invitation to speak: it may not have been heard. */
  show(type: VoiceType, question: string) {
    this.type = type;
    this.question = question;
    this.container.visible = true;
    this.set_state('init');
  }

  hide() {
    this.container.visible = false;
    this.stop_moving();
  }

  get_state() {
    return this.state;
  }

  set_state(state: VoiceState, own_text?: string) {
    this.stop_moving();
    this.state = state;
    this.own_text = own_text;
    this.state_start = performance.now();
    // A timer and no frame callback: a recording must also end in a window that is hidden.
    if (state === 'recording' || state === 'playing') this.timer = setInterval(() => this.step(), STEP);
    if (state === 'recognizing') this.app.ticker.add(this.turn);
    this.draw();
  }

  set_voice_record_duration(seconds: number) {
    this.duration = seconds;
  }

  private stop_moving() {
    clearInterval(this.timer);
    this.app.ticker.remove(this.turn);
  }

  private readonly turn = ({ deltaMS }: Ticker) => {
    this.loading_icon.rotation += TURN * deltaMS;
  };

  private seconds_in_state() {
    return Math.floor((performance.now() - this.state_start) / 1000);
  }

  private step() {
    if (this.state === 'recording' && this.seconds_in_state() >= MAX_DURATION) {
      this.stop_moving();
      this.app.events.emit('voice_dialog:recorder_time_up', { target_id: this.container.label, data: undefined });
      return;
    }
    (this.state === 'recording' ? this.recorder_bars : this.player_bars).shuffle();
    this.write_texts();
  }

  private write_texts() {
    const { text } = look_of(this.type, this.state);
    const seconds = this.seconds_in_state();
    if (this.state === 'recording') this.content.text = counter_text(seconds, theatre_message);
    else this.content.text = this.own_text ?? (text ? theatre_message(text) : '');
    if (this.state === 'init' && this.question) this.content.text = `${this.question}\n${this.content.text}`;
    this.player_counter.text = format_mm_ss(this.state === 'playing' ? seconds : this.duration);
    this.cancel_btn.text = theatre_message(this.type === 'recording' ? 'recorder_restart' : 'recorder_clear');
    this.confirm_btn.text = theatre_message('recorder_confirm');
  }

  private draw() {
    const { central, has_side_buttons = false, panel } = look_of(this.type, this.state);
    void show_icon(this.central_btn, central_icons[central], BUTTON_SIZE, () => this.app.render());
    this.cancel_btn.visible = this.confirm_btn.visible = has_side_buttons;
    this.recorder_bars.graphics.visible = panel === 'recorder';
    this.player_panel.visible = panel === 'player';
    this.loading_icon.visible = this.state === 'recognizing';
    this.write_texts();
    this.layout();
  }

  private layout() {
    const { app, content, cancel_btn, confirm_btn } = this;
    const width = app.width - 2 * MARGIN;
    content.style.wordWrapWidth = width - 68;
    const height = BASE_HEIGHT + Math.max(content.height - 2 * LINE_HEIGHT, 0);
    const top = app.height - MARGIN - height;
    this.container.position.set(MARGIN - app.width / 2, top - app.height / 2);
    // All of the view: no actor is pressed while the dialog is open.
    this.container.hitArea = new Rectangle(-MARGIN, -top, app.width, app.height);
    this.panel.clear().roundRect(2, 3, width, height, 6).fill({ color: '#000', alpha: 0.15 });
    this.panel.roundRect(0, 0, width, height, 6).fill('#fff').stroke({ width: 2, color: '#D8D8D8' });

    const [middle, line] = [width / 2, height - 94];
    this.close_btn.position.set(width - 32, 30);
    content.position.set(middle, TEXT_TOP);
    this.loading_icon.position.set(middle - content.width / 2 - 20, TEXT_TOP + LINE_HEIGHT / 2);
    this.player_panel.position.set(middle, PILL.top + PILL.height / 2);
    this.central_btn.position.set(middle, line);
    this.recorder_bars.graphics.position.set(middle, line);
    const side = BUTTON_SIZE / 2 + 46 + Math.max(cancel_btn.width, confirm_btn.width);
    cancel_btn.position.set(middle - side, line);
    confirm_btn.position.set(middle + side, line);
    for (const label of [cancel_btn, confirm_btn]) label.hitArea = around(label.width + 40, BUTTON_SIZE);
  }
}
