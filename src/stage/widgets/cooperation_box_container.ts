import { Container, Sprite } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { ActorFrame } from './actor_frame.ts';
import { show_icon } from './stage_icons.ts';

type CooperationTheme = {
  /** A name of the stage's icons. */
  icon: string;
  color: string;
};

const ICON_SIZE = 34;

/** Marks an actor that a co-editor is on. */
class CooperationBox {
  readonly frame: ActorFrame;
  private readonly icon = new Sprite({ anchor: 0.5 });
  private readonly app: StageApp;
  private color: string;

  constructor(app: StageApp, theme: CooperationTheme) {
    this.app = app;
    this.color = theme.color;
    this.frame = new ActorFrame((outline, width, height) => {
      outline.rect(-width / 2, -height / 2, width, height).stroke({ width: 2, color: this.color });
      this.icon.rotation = -this.frame.container.rotation; // it stays upright
    });
    this.frame.container.addChild(this.icon);
    this.set_theme(theme);
  }

  set_theme({ icon, color }: CooperationTheme) {
    this.color = color;
    void show_icon(this.icon, icon, ICON_SIZE, () => this.app.render());
    this.frame.update();
  }
}

/** The marks of the actors that co-editors are on, one for each actor. */
export class CooperationBoxContainer {
  private readonly container = new Container({ label: 'cooperation_boxes', eventMode: 'none' });
  private readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly boxes = new Map<string, CooperationBox>();
  private theme: CooperationTheme;

  constructor(app: StageApp, data: StageDataCache, theme: CooperationTheme) {
    this.app = app;
    this.data = data;
    this.theme = theme;
    app.root.addChild(this.container);
  }

  set_visible(visible: boolean) {
    this.container.visible = visible;
  }

  /** Does nothing for an unknown actor. */
  show_box(actor_id: string) {
    const actor = this.data.get_internal_actor(actor_id);
    if (!actor) return;
    const box = this.boxes.get(actor_id) ?? new CooperationBox(this.app, this.theme);
    this.boxes.set(actor_id, box);
    this.container.addChild(box.frame.container);
    box.frame.follow(actor);
  }

  hide_box(actor_id: string) {
    this.boxes.get(actor_id)?.frame.hide();
  }

  set_theme(theme: CooperationTheme) {
    this.theme = theme;
    for (const box of this.boxes.values()) box.set_theme(theme);
  }

  hide_all_boxes() {
    for (const box of this.boxes.values()) box.frame.hide();
  }

  destroy_all_boxes() {
    for (const box of this.boxes.values()) box.frame.destroy();
    this.boxes.clear();
  }
}
