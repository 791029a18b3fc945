import { Container, Graphics } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import type { StageActor } from '../actors/stage_actor.ts';
import type { StageApp } from '../core/stage_app.ts';
import { widget_text } from './widget_text.ts';

export const ActorDialogKind = { SAYING: 'saying', THINKING: 'thinking' } as const;
export type ActorDialogKind = (typeof ActorDialogKind)[keyof typeof ActorDialogKind];

const MAX_TEXT_WIDTH = 240;
const PADDING = { x: 18, y: 12 };
const RADIUS = 18;
const TAIL_HEIGHT = 20;
const MARGIN = 6;
/** What the input in which a question is answered covers of the view, in px of the page. */
const INPUT_HEIGHT = 80;
const LINE = { width: 2, color: '#D9D6CE' };

/** What an actor says or thinks, above its head. It goes with the actor and stays inside the view. */
export class ActorBubble {
  private readonly actor: StageActor;
  private readonly app: StageApp;
  private readonly shape = new Graphics();
  private readonly text = widget_text('', {
    fontFamily: ['NotoSansCJKsc-Medium', 'NotoSansCJKsc'],
    fontSize: 20,
    fill: '#333',
    wordWrap: true,
    wordWrapWidth: MAX_TEXT_WIDTH,
    breakWords: true,
  });
  private readonly container = new Container({ eventMode: 'none', children: [this.shape, this.text] });
  private kind: ActorDialogKind = ActorDialogKind.SAYING;
  private on_unseen?: () => void;

  constructor(actor: StageActor, app: StageApp) {
    this.actor = actor;
    this.app = app;
    actor.wrapper.addChild(this.container);
    app.unfelt.add(this.container);
    actor.add_listener('change', this.place);
    app.events.add_listener('scene:current_scene_changed', this.place);
    app.events.add_listener('stage:shown_width', this.place);
  }

  /** Calls back when the text is seen no more: its actor hides, another scene shows, or another text takes its place. */
  update(text: string, kind: ActorDialogKind, on_unseen?: () => void) {
    const on_replaced = this.on_unseen;
    this.on_unseen = on_unseen;
    this.kind = kind;
    this.text.text = text;
    this.place();
    on_replaced?.();
  }

  private readonly place = () => {
    const { min_x, max_x, min_y } = this.actor.get_bounds();
    const head = { x: min_x + (max_x - min_x) * 0.65, y: min_y };
    const width = Math.max(this.text.width + 2 * PADDING.x, 72);
    const height = this.text.height + 2 * PADDING.y;
    const [right, bottom] = [this.app.width / 2 - MARGIN, this.app.height / 2 - MARGIN];
    const answer_height = () => this.app.choices_height || INPUT_HEIGHT * this.app.get_theatre_panel_scale();
    const lowest = bottom - (this.on_unseen ? answer_height() : 0);
    // A long question is seen whole, though smaller.
    const scale = clamp((lowest + bottom) / (height + TAIL_HEIGHT), 1, this.app.letter_scale);
    const whole_height = (height + TAIL_HEIGHT) * scale;
    // Where the larger bubbles of a wide stage find no room above their actor, they slide beside it.
    const missing = scale > 1 ? whole_height - head.y - bottom : 0;
    const above = head.x - (RADIUS + 12) * scale;
    const beside = max_x + width * scale > right ? min_x - width * scale : max_x;
    const left = above + (beside - above) * clamp(missing / (TAIL_HEIGHT * scale), 0, 1);
    const x = clamp(left, -right, Math.max(right - width * scale, -right));
    const y = clamp(head.y - whole_height, -bottom, Math.max(lowest - whole_height, -bottom));
    this.container.visible = this.actor.get_visible() && this.text.text !== '';
    this.container.position.set(x, y);
    this.container.scale.set(scale);
    this.text.position.set((width - this.text.width) / 2, PADDING.y);
    this.draw(width, height, clamp((head.x - x) / scale, RADIUS + 10, width - RADIUS - 10));
    if (!this.actor.is_on_show()) this.on_unseen?.();
  };

  /** The tail starts at `tail` on the lower edge. */
  private draw(width: number, height: number, tail: number) {
    this.shape.clear().roundRect(0, 0, width, height, RADIUS).fill('#fff').stroke(LINE);
    if (this.kind === ActorDialogKind.SAYING) {
      this.shape
        .moveTo(tail - 9, height - 1)
        .quadraticCurveTo(tail - 4, height + 12, tail - 12, height + TAIL_HEIGHT - 3)
        .quadraticCurveTo(tail + 8, height + 12, tail + 10, height - 1)
        .fill('#fff')
        .stroke(LINE);
      this.shape.rect(tail - 8, height - 3, 17, 3).fill('#fff'); // the line between body and tail
    } else {
      this.shape
        .circle(tail, height + 6, 6)
        .fill('#fff')
        .stroke(LINE);
      this.shape
        .circle(tail - 9, height + 16, 3.5)
        .fill('#fff')
        .stroke(LINE);
    }
  }

  destroy() {
    this.actor.remove_listener('change', this.place);
    this.app.events.remove_listener('scene:current_scene_changed', this.place);
    this.app.events.remove_listener('stage:shown_width', this.place);
    this.app.unfelt.delete(this.container);
    this.container.destroy({ children: true, context: true });
  }
}
