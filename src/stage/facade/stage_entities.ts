import { app_store } from '#app/store/app_store.ts';
import { sleep } from '#app/utils/sleep.ts';
import { is_program_running } from '#document/editor_parts.ts';
import type { Point, StyleRecord } from '#document/project_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { shown_style_id, type TheatreActor, type TheatreScene } from '#document/theatre/theatre_records.ts';
import type { StageActor } from '../actors/stage_actor.ts';
import type { RotationType } from '../objects/pose.ts';
import type { StageTarget } from '../objects/stage_target.ts';
import { TavlonStage } from '../tavlon_stage.ts';
import { tell_own_actor } from './co_editors.ts';

type AddedStyle = { style_id: string; style_url: string; rotate_center: Point; adaptive?: boolean };

export const theatre = () => project_doc_adapter.getDoc()?.theatre;
const centre = (): Point => ({ x: 0, y: 0 });

/** The half of `StageFacade` that holds scenes, actors and their styles. */
export class StageEntities {
  readonly core = new TavlonStage();

  // Scenes

  add_scene(id: string, scene?: TheatreScene) {
    this.core.scenes.load_scene(id);
    if (scene) {
      this.show_background(scene);
      this.get_entity(id)?.set_visible(scene.visible ?? true);
    }
    this.core.render();
  }

  protected show_background(scene: TheatreScene) {
    const style_id = shown_style_id(scene);
    const style = theatre()?.styles[style_id];
    this.set_style(scene.id, style_id, style?.rotate_center, style?.adaptive);
  }

  remove_scene(id: string) {
    this.core.scenes.destroy_scene(id);
    this.core.render();
  }

  remove_all_scene() {
    this.core.components.get_editor().hide();
    this.core.scenes.destroy_all_scenes();
    this.core.render();
  }

  goto_scene_by_id(id: string) {
    this.core.scenes.set_current_scene(id);
    this.core.render();
  }

  get_current_scene_id() {
    return this.core.scenes.get_current_scene();
  }

  get_scene_by_id(id: string) {
    return this.core.data.get_internal_scene(id);
  }

  entity_is_scene(id: string) {
    return this.get_scene_by_id(id) !== undefined;
  }

  get_scene_id_by_entity(id: string) {
    return this.entity_is_scene(id) ? id : this.get_actor_by_id(id)?.parent_scene.id;
  }

  // Actors

  /** On top of its scene. */
  add_actor(id: string, scene_id = app_store.get_state().theatre_state.current_scene, actor?: TheatreActor) {
    const loaded = this.core.actors.load_actor({ actor_id: id, parent_scene_id: scene_id }).value;
    if (!actor || !('add_style' in loaded)) return;
    for (const style_id of actor.styles) {
      const pivot = theatre()?.styles[style_id]?.rotate_center ?? centre();
      loaded.add_style({ style_id, texture_id: style_id, pivot });
    }
    const worn = shown_style_id(actor);
    if (this.is_image_loaded(worn)) loaded.set_current_style(worn);
    this.place_actor(loaded, actor);
    loaded.set_rotation_type(actor.rotation_type as RotationType);
    loaded.set_draggable(!actor.lock);
    this.core.render();
  }

  private place_actor(stage_actor: StageActor, { x, y, scale, rotation, visible }: TheatreActor) {
    stage_actor.set_position(x, y);
    stage_actor.set_scale(Number.isFinite(scale) ? scale / 100 : 1);
    stage_actor.set_rotation(rotation || 0);
    stage_actor.set_visible(visible ?? true);
  }

  remove_actor(id: string) {
    this.core.actors.destroy_actor(id);
    // A co-editor may have removed it while the user scales another.
    if (!this.get_editor().get_is_dragging()) this.hide_editor();
    this.core.render();
  }

  get_actor_by_id(id: string) {
    return this.core.data.get_internal_actor(id);
  }

  /** Puts an actor right that was being changed by hand when a co-editor changed it. */
  update_actor_properties(stage_actor: StageActor, record: TheatreActor, styles: Record<string, StyleRecord>) {
    for (const style_id of record.styles) {
      stage_actor.update_pivot_of_style(style_id, styles[style_id]?.rotate_center ?? centre());
    }
    this.place_actor(stage_actor, record);
    stage_actor.set_draggable(!record.lock);
    stage_actor.set_alpha(1);
    if (this.get_editor().get_target_id() === stage_actor.id) this.get_editor().set_btns_visible(!record.lock);
    this.core.render();
  }

  /** The last one is drawn on top. A running program has an order of its own. */
  update_actors_order(_scene_id: string, actor_ids: string[]) {
    if (is_program_running()) return;
    for (const [index, id] of actor_ids.entries()) this.get_actor_by_id(id)?.set_z_index(index);
    this.core.render();
  }

  /** A scene stands, turns and hides with its background. */
  private get_entity(id: string): StageTarget | undefined {
    return this.get_scene_by_id(id)?.background ?? this.get_actor_by_id(id);
  }

  private change(id: string, edit: (entity: StageTarget) => void) {
    const entity = this.get_entity(id);
    if (!entity) return;
    edit(entity);
    this.core.render();
  }

  show(id: string) {
    this.change(id, (entity) => entity.set_visible(true));
  }

  hide(id: string) {
    this.change(id, (entity) => entity.set_visible(false));
  }

  get_x(id: string) {
    return this.get_actor_by_id(id)?.get_position().x;
  }

  get_y(id: string) {
    return this.get_actor_by_id(id)?.get_position().y;
  }

  set_x(id: string, x: number) {
    this.change(id, (entity) => entity.set_position_x(x));
  }

  set_y(id: string, y: number) {
    this.change(id, (entity) => entity.set_position_y(y));
  }

  set_scale(id: string, percent: number, axis?: 'width' | 'height') {
    this.change(id, (entity) => {
      const { x, y } = entity.get_scale();
      entity.set_scale(axis === 'height' ? x : percent / 100, axis === 'width' ? y : percent / 100);
    });
  }

  set_rotation(id: string, radians: number) {
    this.change(id, (entity) => entity.set_rotation(radians));
  }

  set_rotation_type(id: string, type: number) {
    this.change(id, (entity) => entity.set_rotation_type(type as RotationType));
  }

  set_lock(id: string) {
    this.toggle_lock(id, true);
  }

  set_unlock(id: string) {
    this.toggle_lock(id, false);
  }

  private toggle_lock(id: string, locked: boolean) {
    const editor = this.core.components.get_editor();
    this.get_actor_by_id(id)?.set_draggable(!locked);
    if (editor.get_target_id() === id) editor.set_btns_visible(!locked);
    this.core.render();
  }

  // The frame around the selected actor

  get_editor() {
    return this.core.components.get_editor();
  }

  show_actor_editor(id: string) {
    if (is_program_running() || !this.get_actor_by_id(id)) return;
    const editor = this.get_editor();
    editor.set_target_actor(id);
    editor.set_btns_visible(!theatre()?.actors[id]?.lock);
    tell_own_actor(id);
    this.core.render();
  }

  hide_editor() {
    if (!this.get_editor().get_displayed()) return;
    this.get_editor().hide();
    tell_own_actor('');
    this.core.render();
  }

  /** Whether the point that the framed actor turns around is being moved. */
  is_in_pivot_mode() {
    return this.get_editor().get_is_in_pivot_mode();
  }

  open_center_motion_lock(on: boolean) {
    this.get_editor().toggle_pivot_mode(on);
    this.core.render();
  }

  /** Ends a drag of that actor or monitor. */
  emit_break_event(id: string) {
    this.core.events.emit_break_event(id);
  }

  // Styles

  /** Loads the image of a style; whoever wears the style shows it then, and a running program can put it on. */
  async add_style(
    { style_id, style_url, rotate_center, adaptive }: AddedStyle,
    owner_id?: string,
    clear_cache = false,
  ) {
    if (clear_cache) this.forget_image(style_id);
    await this.core.textures.load_texture(style_id, style_url);
    // The entity may have come before its image. While a project opens, none has.
    const { data } = this.core;
    for (const actor of data.actors.values()) {
      const owner = theatre()?.actors[actor.get_prototype_actor_id() ?? actor.id];
      if (owner?.styles.includes(style_id)) actor.add_style({ style_id, texture_id: style_id, pivot: rotate_center });
    }
    const entities = owner_id === undefined ? [...data.actors.keys(), ...data.scenes.keys()] : [owner_id];
    for (const id of entities) {
      if (id === owner_id || this.worn_style(id) === style_id) this.set_style(id, style_id, rotate_center, adaptive);
    }
  }

  /** A running program may have changed it, and has copies of actors. */
  private worn_style(id: string) {
    const { scenes = {}, actors = {} } = theatre() ?? {};
    const shown =
      this.get_scene_by_id(id)?.background.get_texture_id() || this.get_actor_by_id(id)?.get_current_style()?.style_id;
    const record = actors[id] ?? scenes[id];
    return (is_program_running() && shown) || (record && shown_style_id(record));
  }

  /** Resolves when all on the stage show their images: large ones come later than those that wear them. */
  async all_images_shown() {
    await this.core.textures.all_loaded();
    await sleep();
  }

  /** For another image of a style. An actor that does not wear it now stays as it is. */
  async edit_style(style: AddedStyle, owner_id: string) {
    await this.add_style(style, undefined, true);
    this.set_style_rotate_center(owner_id, style.style_id, style.rotate_center);
  }

  /** Takes a style from its owner. A clone that wears it goes on until it puts on another one. */
  remove_style(style_id: string) {
    for (const actor of this.core.data.actors.values()) if (!actor.get_is_clone()) actor.remove_style(style_id);
    this.forget_image(style_id);
    this.core.render();
  }

  set_style(owner_id: string, style_id: string, rotate_center = centre(), adaptive?: boolean) {
    const background = this.get_scene_by_id(owner_id)?.background;
    const actor = this.get_actor_by_id(owner_id);
    actor?.add_style({ style_id, texture_id: style_id, pivot: rotate_center });
    if (!this.is_image_loaded(style_id)) return;
    background?.show_style({ id: style_id, rotate_center, adaptive });
    actor?.set_current_style(style_id);
    this.core.render();
  }

  private forget_image(style_id: string) {
    const { textures } = this.core;
    if (textures.has_texture(style_id)) textures.clear_texture_cache(style_id);
  }

  /** Until it is, `add_style` will show it. */
  private is_image_loaded(style_id: string) {
    return this.core.data.get_texture(style_id) !== undefined;
  }

  set_style_rotate_center(owner_id: string, style_id: string, rotate_center: Point) {
    this.get_actor_by_id(owner_id)?.update_pivot_of_style(style_id, rotate_center);
    const background = this.get_scene_by_id(owner_id)?.background;
    if (background?.get_texture_id() === style_id) background.set_texture(style_id, { pivot: rotate_center });
    this.core.render();
  }
}
