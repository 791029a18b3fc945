import { type FederatedPointerEvent, Texture, TilingSprite } from 'pixi.js';
import type { Point, Size, StyleRecord } from '#document/project_document.ts';
import { ClickTimer } from '../core/click_timer.ts';
import { ErrorMsg } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import { StageTarget } from '../objects/stage_target.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { BackgroundAdaption, fit_background } from './background_fit.ts';

const POINTER_EVENTS = ['mousedown', 'mouseup', 'mouseupoutside', 'touchstart', 'touchend', 'touchendoutside'] as const;
type PointerEventName = (typeof POINTER_EVENTS)[number];

/** An image in a frame of the view's size. It moves, turns and grows within the frame, and repeats where it ends. */
export class SceneBackground extends StageTarget {
  readonly id: string;
  readonly sprite: TilingSprite;
  protected readonly app: StageApp;
  private readonly data: StageDataCache;
  private texture_id = '';
  private adaption?: BackgroundAdaption;
  /** The factors that fit the image to the view. */
  private fitted: Point = { x: 1, y: 1 };
  /** The style's rotation centre, in image pixels from the image's centre. */
  private pivot: Point = { x: 0, y: 0 };
  private readonly click_timer = new ClickTimer();

  constructor(id: string, app: StageApp, data: StageDataCache) {
    super();
    this.id = id;
    this.app = app;
    this.data = data;
    this.sprite = new TilingSprite({ texture: Texture.EMPTY, anchor: 0.5, label: id, eventMode: 'static' });
    this.fit();
    for (const name of POINTER_EVENTS) this.sprite.on(name, (event) => this.on_pointer(name, event));
    app.events.add_listener('stage:resize', this.on_resize);
  }

  protected get shown() {
    return this.sprite;
  }

  /** Where the image's centre stands, from the middle of the frame. */
  get_graph_position(): Point {
    const { tilePosition, width, height } = this.sprite;
    return { x: tilePosition.x - width / 2, y: tilePosition.y - height / 2 };
  }

  get_size(): Size {
    return this.sprite.getSize();
  }

  protected place(x: number, y: number) {
    this.sprite.tilePosition.set(this.sprite.width / 2 + x, this.sprite.height / 2 + y);
  }

  protected apply_pose() {
    this.sprite.tileRotation = this.pose.graph_rotation;
    this.sprite.tileScale.set(this.pose.graph_scale_x * this.fitted.x, this.pose.graph_scale_y * this.fitted.y);
  }

  get_texture_id() {
    return this.texture_id;
  }

  /** Each style has its own centre and fit. */
  show_style({ id, rotate_center = { x: 0, y: 0 }, adaptive }: Partial<StyleRecord> & { id: string }) {
    const adaption = adaptive === false ? undefined : BackgroundAdaption.COVER;
    return this.set_texture(id, { pivot: rotate_center, adaption });
  }

  /** Shows another image, in the middle and in its fitted size. What the options do not name stays as it was. */
  set_texture(
    id: string,
    options: { pivot?: Point; adaption?: BackgroundAdaption | undefined } = {},
  ): ErrorMsg | undefined {
    const texture = this.data.get_texture(id);
    if (!texture) return new ErrorMsg(`Cannot find texture ${id}. Please load texture first`);
    this.sprite.texture = texture;
    this.texture_id = id;
    if (options.pivot) this.pivot = { ...options.pivot };
    if ('adaption' in options) this.adaption = options.adaption;
    this.fit();
    return undefined;
  }

  private fit() {
    const { texture } = this.sprite;
    const { frame, scale } = fit_background(this.app, texture, this.adaption);
    this.sprite.setSize(frame.width, frame.height);
    this.sprite.tileTransform.pivot.set(texture.width / 2 + this.pivot.x, texture.height / 2 + this.pivot.y);
    this.fitted = scale;
    this.place(0, 0);
    this.set_scale(1);
  }

  private readonly on_resize = () => this.fit();

  private on_pointer(name: PointerEventName, event: FederatedPointerEvent) {
    const fire = (what: PointerEventName | 'selected' | 'click') =>
      this.app.events.fire(`scene:${what}`, { target_id: this.id, data: undefined });
    if (name === 'mousedown' || name === 'touchstart') {
      this.click_timer.press(event);
      fire('selected');
    } else if (this.click_timer.release(event) && !name.endsWith('outside')) fire('click');
    fire(name);
  }

  destroy() {
    this.emit('destroy', undefined);
    this.app.events.remove_listener('stage:resize', this.on_resize);
    this.sprite.destroy();
  }
}
