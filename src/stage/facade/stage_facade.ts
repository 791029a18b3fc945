import { type DomainMessages, get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { on_language_change } from '#app/i18n/language_listeners.ts';
import { app_store } from '#app/store/app_store.ts';
import { adjust_hsb } from '#app/themes/hsb.ts';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { connect_editor_parts, is_program_running } from '#document/editor_parts.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import type { CloudVariableRecord, Point, StyleRecord, VariableRecord } from '#document/project_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import type { TheatreActor, TheatreScene } from '#document/theatre/theatre_records.ts';
import type { StageActor } from '../actors/stage_actor.ts';
import type { RotationType } from '../objects/pose.ts';
import type { StageTarget } from '../objects/stage_target.ts';
import { BackgroundAdaption } from '../scenes/background_fit.ts';
import { TavlonStage } from '../tavlon_stage.ts';
import { listen_to_arrow_keys } from './arrow_keys.ts';
import { co_editors_by_actor, tell_own_actor } from './co_editors.ts';
import { DataWidgetManager } from './data_widget_manager.ts';
import { StageEditingEvents } from './stage_editing_events.ts';
import { stage_timer } from './stage_timer.ts';

type AddedStyle = { style_id: string; style_url: string; rotate_center: Point; adaptive?: boolean };

const WHITE = 0xffffff;
const TIMER_MARGIN = 20;

const theatre = () => project_doc_adapter.getDoc()?.theatre;
const centre = (): Point => ({ x: 0, y: 0 });
const adaption_of = (adaptive?: boolean) => (adaptive === false ? undefined : BackgroundAdaption.COVER);

/**
 * The editor's way into the stage. It keeps the stage in step with the project while that is edited, and switches it
 * between editing and running. An id that the stage does not hold changes nothing.
 */
export class StageFacade {
  readonly core = new TavlonStage();
  readonly timer = stage_timer;
  private readonly editing = new StageEditingEvents(this.core, () => this.hide_editor());
  private readonly monitors = new DataWidgetManager(this.core, this.core.components.get_draggable_container());

  constructor() {
    listen_to_arrow_keys(this.core);
  }

  /** Makes the view at once; resolves when it can be drawn. */
  async init(width: number, height: number) {
    this.set_cooperation_box_theme();
    await this.core.init({ renderer: { width, height, background_color: WHITE } });
  }

  // The whole stage

  /** Builds the stage anew from the project. The pictures of its styles stay loaded. */
  load_stage_from_state() {
    this.clear();
    const { scenes = {}, actors = {} } = theatre() ?? {};
    for (const [scene_id, scene] of Object.entries(scenes)) {
      this.add_scene(scene_id, scene, false);
      const actor_ids = get_scene_actor_ids(scene_id).filter((id) => actors[id]);
      for (const id of actor_ids.toReversed()) this.add_actor(id, scene_id, actors[id]);
    }
    for (const variable of Object.values(project_doc_adapter.getDoc()?.variables ?? {})) this.add_variable(variable);
    for (const variable of Object.values(cloud_variable_records())) {
      this.add_variable(variable, true);
    }
    const { position, scale } = theatre()?.timer ?? {};
    if (position || scale) this.set_timer_visibility(true); // a program may have hidden it
    this.goto_scene_by_id(app_store.get_state().theatre_state.current_scene);
  }

  /** Takes everything off the stage; `full` also the timer and the pictures. */
  clear(full = false) {
    const { components, scenes, actors, textures } = this.core;
    if (full) components.get_draggable_container().remove_timer();
    else components.get_draggable_container().reset_timer();
    this.timer.reset();
    this.monitors.destroy_all_widgets();
    components.get_editor().hide();
    actors.destroy_all_actors();
    scenes.destroy_all_scenes();
    scenes.set_transition_type('none');
    this.editing.clear_mouse_data();
    if (full) textures.destroy_all_textures();
  }

  run() {
    for (const actor of this.core.data.actors.values()) {
      actor.set_draggable(theatre()?.actors[actor.id]?.draggable ?? false);
      actor.set_cursor('default');
    }
    this.monitors.set_all_widgets_running_status();
    this.hide_editor();
    this.core.start_rendering();
  }

  pause() {
    this.core.stop_rendering();
  }

  /** The size of the view in the page. */
  view_resize(width?: number, height?: number) {
    const { style } = this.core.get_view();
    if (width !== undefined) style.width = `${width}px`;
    if (height !== undefined) style.height = `${height}px`;
    this.core.components.get_editor().update();
    this.core.render();
  }

  renderer_resize(width: number, height: number) {
    this.core.resize(width, height);
    this.reset_scenes_pivot();
  }

  /** Another shape of the stage changes how the backgrounds stand on it. */
  private reset_scenes_pivot() {
    for (const scene of Object.values(theatre()?.scenes ?? {})) this.show_background(scene);
  }

  /** A data URL, at half size unless told otherwise. */
  screenshot(scene_id?: string, scale?: number) {
    if (scene_id !== undefined) this.goto_scene_by_id(scene_id);
    return this.core.get_screenshot({ scale });
  }

  set_language({ messages }: Pick<DomainMessages, 'messages'>) {
    this.core.components.get_draggable_container().set_timer_unit(messages.second ?? '秒');
    this.core.render();
  }

  get_mouse_x() {
    return this.editing.get_mouse_x();
  }

  get_mouse_y() {
    return this.editing.get_mouse_y();
  }

  set_grid_visible(visible: boolean) {
    this.core.components.get_grid().set_visible(visible);
    this.core.render();
  }

  // Scenes

  add_scene(id: string, scene?: TheatreScene, make_current = true) {
    this.core.scenes.load_scene(id);
    if (scene) {
      this.show_background(scene);
      this.get_entity(id)?.set_visible(scene.visible ?? true);
    }
    if (make_current) this.core.scenes.set_current_scene(id);
    this.core.render();
  }

  private show_background({ id, current_style_id }: TheatreScene) {
    const style = theatre()?.styles[current_style_id];
    this.set_style(id, current_style_id, style?.rotate_center, style?.adaptive);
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
    loaded.set_current_style(actor.current_style_id);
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
    this.hide_editor();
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
    stage_actor.set_alpha(1);
    if (this.get_editor().get_target_id() === stage_actor.id) this.get_editor().set_btns_visible(!record.lock);
    this.core.render();
  }

  /** The last one is drawn on top. */
  update_actors_order(_scene_id: string, actor_ids: string[]) {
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

  /** Loads the picture of a style; whoever wears the style shows it then. */
  async add_style(
    { style_id, style_url, rotate_center, adaptive }: AddedStyle,
    owner_id?: string,
    clear_cache = false,
  ) {
    if (clear_cache) this.core.textures.clear_texture_cache(style_id);
    await this.core.textures.load_texture(style_id, style_url);
    const { scenes = {}, actors = {} } = theatre() ?? {};
    const is_worn = ({ current_style_id }: { current_style_id: string }) => current_style_id === style_id;
    // The entity may have come before its picture.
    const wearer = owner_id ?? (Object.values(actors).find(is_worn) ?? Object.values(scenes).find(is_worn))?.id;
    if (wearer !== undefined) this.set_style(wearer, style_id, rotate_center, adaptive);
  }

  async edit_style(style: AddedStyle, owner_id: string) {
    await this.add_style(style, owner_id, true);
  }

  /** Takes a style from an actor: without an owner, from whoever has it. */
  remove_style(style_id: string, owner_id?: string) {
    const owners = owner_id === undefined ? [...this.core.data.actors.values()] : [this.get_actor_by_id(owner_id)];
    for (const owner of owners) owner?.remove_style(style_id);
    this.core.textures.clear_texture_cache(style_id);
    this.core.render();
  }

  set_style(owner_id: string, style_id: string, rotate_center = centre(), adaptive?: boolean) {
    const background = this.get_scene_by_id(owner_id)?.background;
    background?.set_texture(style_id, { pivot: rotate_center, adaption: adaption_of(adaptive) });
    const actor = this.get_actor_by_id(owner_id);
    actor?.add_style({ style_id, texture_id: style_id, pivot: rotate_center });
    actor?.set_current_style(style_id);
    this.core.render();
  }

  set_style_rotate_center(owner_id: string, style_id: string, rotate_center: Point) {
    this.get_actor_by_id(owner_id)?.update_pivot_of_style(style_id, rotate_center);
    const background = this.get_scene_by_id(owner_id)?.background;
    if (background?.get_texture_id() === style_id) background.set_texture(style_id, { pivot: rotate_center });
    this.core.render();
  }

  // The timer

  private get_timer_widget() {
    return this.core.components.get_draggable_container().get_timer();
  }

  set_timer_visibility(visible: boolean) {
    const widget = this.get_timer_widget();
    if (visible) {
      const { position = this.get_default_timer_position(), scale = 1 } = theatre()?.timer ?? {};
      widget.set_scale(scale);
      widget.set_position(position.x, position.y);
    }
    widget.set_visible(visible);
    this.core.render();
  }

  /** The upper right corner of the stage. */
  get_default_timer_position(): Point {
    const { width, height } = this.core.app;
    return {
      x: width / 2 - this.get_timer_widget().get_size().width - TIMER_MARGIN,
      y: height / 2 - TIMER_MARGIN,
    };
  }

  is_timer_visible() {
    return this.core.components.get_draggable_container().is_timer_visible();
  }

  set_timer_position({ x, y }: Point) {
    this.get_timer_widget().set_position(x, y);
    this.core.render();
  }

  set_timer_scale(scale: number) {
    this.get_timer_widget().set_scale(scale);
    this.core.render();
  }

  /** While a program runs, it stays where it is. */
  set_timer_fixed() {
    this.get_timer_widget().set_draggable(false);
    this.get_timer_widget().set_scale_btn_visible(false);
    this.core.render();
  }

  remove_timer() {
    this.core.components.get_draggable_container().remove_timer();
    this.core.render();
  }

  // Monitors of variables and lists

  add_variable(record: VariableRecord | CloudVariableRecord, is_cloud = false) {
    return this.monitors.load_variable(record, is_cloud);
  }

  remove_variable(id: string) {
    this.monitors.destroy_variable(id);
  }

  get_variable(id: string) {
    return this.monitors.get_variable(id);
  }

  set_variable_name(id: string, name: string) {
    this.monitors.set_variable_name(id, name);
  }

  set_variable_value(id: string, value: unknown) {
    this.monitors.set_variable_value(id, value);
  }

  set_variable_theme(id: string, theme: string) {
    this.monitors.set_variable_theme(id, theme);
  }

  set_variable_visibility(id: string, visible: boolean) {
    this.monitors.set_variable_visibility(id, visible);
  }

  show_variable(id: string) {
    this.monitors.set_variable_visibility(id, true);
  }

  hide_variable(id: string) {
    this.monitors.set_variable_visibility(id, false);
  }

  set_variable_offset(id: string, offset: Point) {
    this.monitors.set_variable_offset(id, offset);
  }

  set_variable_position(id: string, position: Point) {
    this.monitors.set_variable_position(id, position);
  }

  set_variable_scale(id: string, scale: number) {
    this.monitors.set_variable_scale(id, scale);
  }

  /** Where the next monitor goes. */
  get_next_cv_position() {
    return this.monitors.get_new_widget_position();
  }

  /** Shows what a running program has in its variables, by id. */
  update_variables(values: ReadonlyMap<string, unknown>) {
    for (const [id, value] of values) this.monitors.set_variable_value(id, value);
  }

  update_lists(lists: ReadonlyMap<string, readonly unknown[]>) {
    this.update_variables(lists);
  }

  // Co-editors

  /** Marks the actors that co-editors are on, but none that this user has or points at. */
  set_coll_actor_state(hide_all: boolean) {
    const boxes = this.core.components.get_cooperation_container();
    const scene_id = this.get_current_scene_id();
    if (hide_all) boxes.destroy_all_boxes();
    else if (scene_id !== undefined) {
      const own = [this.get_editor().get_target_id(), this.core.components.get_border_box().get_target_actor()];
      const in_scene = this.get_scene_by_id(scene_id)?.get_actor_ids() ?? [];
      boxes.hide_all_boxes();
      for (const id of co_editors_by_actor().keys()) {
        if (in_scene.includes(id) && !own.includes(id)) boxes.show_box(id);
      }
    }
    this.core.render();
  }

  set_cooperation_box_theme() {
    const { theme } = app_store.get_state().common_state;
    this.core.components.get_cooperation_container().set_theme({
      icon: `team-icon-roadblock-${theme.id.replace('/', '')}`,
      color: adjust_hsb(theme.primary_color),
    });
  }
}

const speak_language = (stage: StageFacade) => stage.set_language(get_domain_messages(MessageDomain.Theatre));

let facade: StageFacade | undefined;

/** The one stage of the page. */
export function get_stage_facade(): StageFacade {
  if (!facade) {
    facade = new StageFacade();
    connect_editor_parts({ stage: facade });
    speak_language(facade);
    on_language_change(() => speak_language(get_stage_facade()));
  }
  return facade;
}
