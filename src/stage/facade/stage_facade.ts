import { type DomainMessages, get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { on_language_change } from '#app/i18n/language_listeners.ts';
import { app_store } from '#app/store/app_store.ts';
import { adjust_hsb } from '#app/themes/hsb.ts';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { connect_editor_parts, is_program_running } from '#document/editor_parts.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import type { Point } from '#document/project_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import type { ScreenshotOptions } from '../core/stage_app.ts';
import { listen_to_arrow_keys } from './arrow_keys.ts';
import { co_editors_by_actor } from './co_editors.ts';
import { DataWidgetManager } from './data_widget_manager.ts';
import { StageEditingEvents } from './stage_editing_events.ts';
import { StageEntities, theatre } from './stage_entities.ts';
import { stage_timer } from './stage_timer.ts';

const WHITE = 0xffffff;
const TIMER_MARGIN = 20;

/**
 * The editor's way into the stage. It keeps the stage in step with the project while that is edited, and switches it
 * between editing and running. An id that the stage does not hold changes nothing.
 */
export class StageFacade extends StageEntities {
  readonly timer = stage_timer;
  private readonly editing = new StageEditingEvents(this.core, () => this.hide_editor());
  private readonly monitors = new DataWidgetManager(this.core, this.core.components.get_draggable_container());

  constructor() {
    super();
    listen_to_arrow_keys(this.core);
  }

  /** Makes the view at once; resolves when it can be drawn. */
  async init(width: number, height: number) {
    this.set_cooperation_box_theme();
    await this.core.init({ renderer: { width, height, background_color: WHITE } });
  }

  /** A program waits for the stage: it may ask what that shows. */
  is_starting() {
    return this.core.app.is_starting;
  }

  // The whole stage

  /** Rebuilds the stage from the project. The images of its styles stay loaded. */
  load_stage_from_state() {
    this.clear();
    const { scenes = {}, actors = {} } = theatre() ?? {};
    for (const [scene_id, scene] of Object.entries(scenes)) {
      this.add_scene(scene_id, scene);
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

  /** Resolves when the next frame can be drawn at once. */
  upload_images() {
    return this.core.app.upload_images();
  }

  /** Takes everything off the stage; `full` also the timer and the images. */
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

  /** A data URL, at half size unless told otherwise. A running program stays in its scene: the clock's save asks, too. */
  screenshot(scene_id?: string, options?: ScreenshotOptions) {
    if (scene_id !== undefined && !is_program_running()) this.goto_scene_by_id(scene_id);
    return this.core.get_screenshot(options);
  }

  set_language({ messages }: Pick<DomainMessages, 'messages'>) {
    const widgets = this.core.components.get_draggable_container();
    widgets.set_timer_unit(messages.second ?? '秒');
    widgets.set_blank_text(messages.empty_list ?? '空');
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

  readonly add_variable = this.monitors.load_variable;
  readonly remove_variable = this.monitors.destroy_variable;
  readonly get_variable = this.monitors.get_variable;
  readonly set_variable_name = this.monitors.set_variable_name;
  readonly set_variable_value = this.monitors.set_variable_value;
  readonly set_variable_theme = this.monitors.set_variable_theme;
  readonly set_variable_visibility = this.monitors.set_variable_visibility;
  readonly set_variable_offset = this.monitors.set_variable_offset;
  readonly set_variable_position = this.monitors.set_variable_position;
  readonly set_variable_scale = this.monitors.set_variable_scale;
  /** Where the next monitor goes. */
  readonly get_next_cv_position = this.monitors.get_new_widget_position;
  readonly do_monitors_overlap = this.monitors.do_monitors_overlap;
  readonly place_copied_variables = this.monitors.place_copies;

  show_variable(id: string) {
    this.set_variable_visibility(id, true);
  }

  hide_variable(id: string) {
    this.set_variable_visibility(id, false);
  }

  /** Shows what a running program has in its variables, by id. */
  update_variables(values: ReadonlyMap<string, unknown>) {
    for (const [id, value] of values) this.set_variable_value(id, value);
  }

  update_lists(lists: ReadonlyMap<string, readonly unknown[]>) {
    this.update_variables(lists);
  }

  // Co-editors

  /** Marks the actors that co-editors are on, but none that this user has or points at. */
  set_coll_actor_state(hide_all: boolean) {
    const boxes = this.core.components.get_cooperation_container();
    const scene_id = this.get_current_scene_id();
    // The pointer leaves the stage before it leaves an actor, which then gets its mark back.
    boxes.set_visible(!hide_all);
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

declare module '#document/editor_parts.ts' {
  interface EditorParts {
    stage: StageFacade;
  }
}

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
