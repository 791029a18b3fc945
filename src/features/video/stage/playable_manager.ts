import { Container } from 'pixi.js';
import { is_mobile } from '#app/device/device_detect.ts';
import type { VideoEntry } from '#document/project_document.ts';
import type { StageFacade } from '#stage/facade/stage_facade.ts';
import { cursors } from '#ui_kit/icons/cursors.ts';
import { take_local_video } from '../video_resources.ts';
import { load_animated_clip } from './animated_clip.ts';
import type { ClipListeners } from './clip.ts';
import { load_element_clip } from './element_clip.ts';
import { VideoFrame } from './video_frame.ts';
import { VideoPlayable } from './video_playable.ts';

/** The editor lets a project have one. A file may name thousands, and each needs a player. */
const MOST_SHOWN = 10;

/** Shows the project's videos above the scenes, and below the monitors. */
export class PlayableManager {
  private readonly stage: StageFacade;
  private readonly container = new Container({ label: 'playable_container' });
  private readonly playables = new Map<string, VideoPlayable>();
  private readonly frame: VideoFrame;
  private videos: Record<string, VideoEntry> = {};

  constructor(stage: StageFacade) {
    const { app, events } = stage.core;
    this.stage = stage;
    app.root.addChildAt(this.container, app.root.getChildIndex(app.scene_container) + 1);
    this.frame = new VideoFrame(app);
    for (const name of ['scene:click', 'actor:selected', 'editor:shown'] as const)
      events.add_listener(name, this.frame.hide);
    events.add_listener('stage:resize', () => {
      this.frame.hide();
      for (const playable of this.playables.values()) playable.come_into_view();
    });
  }

  get_playable(id: string) {
    return this.playables.get(id);
  }

  /** Makes the stage show these records. */
  sync(videos: Record<string, VideoEntry>) {
    if (videos === this.videos) return;
    for (const [id, playable] of this.playables) {
      if (videos[id] && videos[id].url === this.videos[id]?.url) continue;
      playable.destroy();
      this.playables.delete(id);
    }
    this.videos = videos;
    for (const [id, video] of Object.entries(videos).slice(0, MOST_SHOWN)) {
      if (!this.playables.has(id)) this.playables.set(id, this.create_playable(video));
    }
    this.place_all();
  }

  /** While a program runs, videos stay where they are, and presses go through them to the actors. */
  fix_all() {
    this.frame.hide();
    this.container.eventMode = 'none';
  }

  reset_all() {
    this.container.eventMode = 'passive';
    for (const playable of this.playables.values()) playable.reset();
    this.place_all();
  }

  private place_all() {
    for (const [id, playable] of this.playables) {
      const { x = 0, y = 0, scale = 1, visible = true } = this.videos[id] ?? {};
      playable.set_scale(scale);
      playable.set_position(x, y);
      playable.come_into_view();
      playable.set_visible(visible);
    }
    this.stage.core.render();
  }

  private create_playable(video: VideoEntry) {
    const { app, events } = this.stage.core;
    const playable = new VideoPlayable(video, app, (listeners) => this.load_clip(video, listeners));
    playable.container.cursor = cursors.move;
    playable.add_listener('drag_start', () => {
      this.stage.hide_editor();
      this.frame.set_target_video(playable);
    });
    playable.add_listener('drag_end', () => {
      const position = playable.get_position();
      const { x, y } = this.videos[video.id] ?? {};
      // A click is no move.
      if (position.x !== x || position.y !== y)
        events.fire('video:drag_end', { target_id: video.id, data: { position } });
    });
    this.container.addChild(playable.container);
    return playable;
  }

  private load_clip({ id, url, json_array, sound_url }: VideoEntry, listeners: ClipListeners) {
    return is_mobile() && json_array && sound_url
      ? load_animated_clip(this.stage.core, { sheet_urls: json_array.map(String), sound_url }, listeners)
      : load_element_clip(take_local_video(id) ?? url, listeners);
  }
}
