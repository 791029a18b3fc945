import { Container, Graphics, Sprite } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import type { Point } from '#document/project_document.ts';
import { keep_out_of_images } from '#stage/core/editing_marks.ts';
import type { StageApp } from '#stage/core/stage_app.ts';
import { BUTTON_SIZE, draw_outline, place_button } from '#stage/widgets/actor_editor.ts';
import { on_press } from '#stage/widgets/draggable_widget.ts';
import { show_icon } from '#stage/widgets/stage_icons.ts';
import { cursors } from '#ui_kit/icons/cursors.ts';
import type { VideoPlayable } from './video_playable.ts';

/** In stage units: a smaller video could not be grabbed again. */
const MIN_SIDE = 40;
const MAX_SIDE = 10_000;

/** The frame around the selected video, with the button that scales it. */
export class VideoFrame {
  private readonly app: StageApp;
  private readonly outline = new Graphics({ eventMode: 'none' });
  private readonly scale_btn = new Sprite({ anchor: 0.5, eventMode: 'static', cursor: cursors.scale });
  private readonly container = new Container({ visible: false, children: [this.outline, this.scale_btn] });
  private video?: VideoPlayable;
  private stop_drag?: () => void;

  constructor(app: StageApp) {
    this.app = app;
    app.root.addChild(keep_out_of_images(this.container));
    void show_icon(this.scale_btn, 'scale_btn_', BUTTON_SIZE, this.draw);
    on_press(this.scale_btn, (event) => {
      const { video } = this;
      if (!video) return;
      const scale_to = this.start_scaling(video, app.position_of(event));
      this.stop_drag = app.follow_pointer(event, scale_to, () => {
        const data = { scale: { x: video.get_scale() }, size: video.get_size() };
        app.events.fire('video_scale_btn:drag_end', { target_id: video.id, data });
      });
    });
  }

  /** The video grows as the pointer goes away from its centre. */
  private start_scaling(video: VideoPlayable, from: Point) {
    const distance = ({ x, y }: Point) => Math.hypot(x - video.container.x, y - video.container.y);
    const [scale, { width, height }] = [video.get_scale(), video.get_size()];
    const side = Math.max(width, height, 1);
    return (to: Point) =>
      video.set_scale(scale * clamp(distance(to) / Math.max(distance(from), 1), MIN_SIDE / side, MAX_SIDE / side));
  }

  set_target_video(video: VideoPlayable) {
    this.hide();
    this.video = video;
    video.add_listener('change', this.draw);
    video.add_listener('destroy', this.hide);
    this.draw();
  }

  readonly hide = () => {
    this.stop_drag?.();
    this.video?.remove_listener('change', this.draw);
    this.video?.remove_listener('destroy', this.hide);
    this.video = undefined;
    this.draw();
  };

  private readonly draw = () => {
    const { video, app } = this;
    this.container.visible = video?.get_visible() ?? false;
    app.render();
    if (!video) return;
    const { x, y } = video.container;
    const { width, height } = video.get_size();
    this.outline.position.set(x, y);
    draw_outline(this.outline.clear(), width, height, app.get_theatre_panel_scale());
    place_button(app, this.scale_btn, { x: x + width / 2, y: y + height / 2 }, { x, y });
  };
}
