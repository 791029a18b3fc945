import { Container, Graphics } from 'pixi.js';
import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import type { Size, VideoEntry } from '#document/project_document.ts';
import type { StageApp } from '#stage/core/stage_app.ts';
import { DraggableWidget } from '#stage/widgets/draggable_widget.ts';
import { widget_text } from '#stage/widgets/widget_text.ts';
import type { Clip, ClipListeners } from './clip.ts';

/** For a record without a size. */
const DEFAULT_SIDE = 320;

/** A video on the stage. It can be placed and played at once; a grey box stands in while it loads, or if it fails. */
export class VideoPlayable extends DraggableWidget {
  protected override readonly is_origin_in_center = true;
  has_failed = false;
  /** At scale 1. */
  private readonly size: Size;
  private readonly placeholder: Container;
  private clip?: Clip;
  /** Only a playback that has begun and not ended can be paused and resumed. */
  private state: 'idle' | 'playing' | 'paused' = 'idle';
  private on_over?: () => void;

  constructor(video: VideoEntry, app: StageApp, load: (listeners: ClipListeners) => Promise<Clip>) {
    super(video.id, app);
    // The record holds the size as it is shown.
    const unscaled = (side: number) => (side || DEFAULT_SIDE) / (video.scale || 1);
    const [width, height] = [unscaled(video.width), unscaled(video.height)];
    this.size = { width, height };
    const box = new Graphics().rect(-width / 2, -height / 2, width, height).fill('#F2F4F6');
    this.placeholder = this.container.addChild(new Container({ children: [box] }));
    load({ on_end: () => this.end(), on_frame: () => app.render() }).then(
      (clip) => (this.container.destroyed ? clip.destroy() : this.show_clip(clip)),
      (error) => this.container.destroyed || this.show_failure(error),
    );
  }

  private show_clip(clip: Clip) {
    this.clip = clip;
    clip.sprite.setSize(this.size);
    this.placeholder.destroy({ children: true });
    this.container.addChild(clip.sprite);
    if (this.state === 'playing') clip.play();
    this.app.render();
  }

  private show_failure(error: unknown) {
    console.warn('The video cannot be loaded', error);
    this.has_failed = true;
    const message = widget_text(get_domain_messages(MessageDomain.Theatre).messages.load_video_error_notice ?? '', {
      fontFamily: [],
      fontSize: this.size.width / 16,
      fill: '#6B7280',
      align: 'center',
      wordWrap: true,
      breakWords: true,
      wordWrapWidth: this.size.width * 0.8,
    });
    this.placeholder.addChild(message).anchor.set(0.5);
    this.end();
    this.app.render();
  }

  get_scale() {
    return this.container.scale.x;
  }

  set_scale(scale: number) {
    this.container.scale.set(Math.max(scale, 0));
    this.emit('change', { scale: { x: scale, y: scale } });
  }

  override get_size(): Size {
    return { width: this.size.width * this.get_scale(), height: this.size.height * this.get_scale() };
  }

  /** One whose middle a stage of another shape would leave outside is drawn in the view, or no hand could reach it. */
  come_into_view() {
    const { x, y } = this.get_position();
    const is_outside = Math.abs(x) > this.app.width / 2 || Math.abs(y) > this.app.height / 2;
    const place = is_outside ? this.stay_in_view(x, -y) : { x, y: -y };
    this.show_at({ x: place.x, y: -place.y });
  }

  /** From the start. `on_over` is called once: at the end, on a failure, or when the video restarts. */
  play(on_over?: () => void) {
    this.end();
    this.on_over = on_over;
    if (this.has_failed) return this.end();
    this.state = 'playing';
    this.clip?.rewind();
    this.clip?.play();
  }

  pause() {
    if (this.state !== 'playing') return;
    this.state = 'paused';
    this.clip?.pause();
  }

  resume() {
    if (this.state !== 'paused') return;
    this.state = 'playing';
    this.clip?.play();
  }

  /** Back at the first frame, as if it had never played. */
  reset() {
    this.state = 'idle';
    this.on_over = undefined;
    this.clip?.pause();
    this.clip?.rewind();
  }

  private end() {
    const { on_over } = this;
    this.state = 'idle';
    this.on_over = undefined;
    on_over?.();
  }

  override destroy() {
    this.end();
    this.clip?.destroy();
    super.destroy();
  }
}
