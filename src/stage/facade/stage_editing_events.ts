import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { round2 } from '#app/utils/numbers.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts, is_program_running } from '#document/editor_parts.ts';
import type { ActorRecord, Point } from '#document/project_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { cursors } from '#ui_kit/icons/cursors.ts';
import type { StageEventMap, StageEventName } from '../core/stage_events.ts';
import type { TavlonStage } from '../tavlon_stage.ts';
import { show_actor_context_menu } from './actor_menu.ts';
import { co_editors_by_actor } from './co_editors.ts';

const POINTER_EVENTS = ['mousedown', 'mouseup', 'mousemove', 'touchstart', 'touchend', 'touchmove'] as const;
const UNKNOWN: Point = { x: Number.NaN, y: Number.NaN };
/** So long (ms) the pointer rests on an actor before it says who else is on it. */
const REST = 400;

const record_of = (actor_id: string): ActorRecord | undefined => project_doc_adapter.getDoc()?.theatre.actors[actor_id];

/** Turns each finished gesture on the stage into one change of the project, and remembers where the pointer is. */
export class StageEditingEvents {
  private readonly core: TavlonStage;
  private readonly hide_editor: () => void;
  private mouse = UNKNOWN;
  private rest_timer?: ReturnType<typeof setTimeout>;

  constructor(core: TavlonStage, hide_editor: () => void) {
    this.core = core;
    this.hide_editor = hide_editor;
    for (const name of POINTER_EVENTS) {
      core.events.add_listener(`stage:${name}`, ({ data }) => {
        this.mouse = data.position;
      });
    }
    this.listen_to_actors();
    this.listen_to_handles();
    this.listen_to_widgets();
    this.while_editing('scene:click', () => this.leave_frame());
    this.while_editing('stage:mousemove', ({ data }) => {
      this.hide_co_editors();
      this.rest_timer = setTimeout(() => this.show_co_editors(data.position), REST);
    });
  }

  /** With two decimals; not a number before the first pointer. */
  get_mouse_x() {
    return round2(this.mouse.x);
  }

  get_mouse_y() {
    return round2(this.mouse.y);
  }

  clear_mouse_data() {
    this.mouse = UNKNOWN;
  }

  private while_editing<Name extends StageEventName>(name: Name, listener: (payload: StageEventMap[Name]) => void) {
    this.core.events.add_listener(name, (payload) => {
      if (!is_program_running()) listener(payload);
    });
  }

  private listen_to_actors() {
    const { components } = this.core;
    this.while_editing('actor:selected', ({ target_id }) => {
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur(); // an open field takes its value
      editor_parts.tuition.apply_actor_draggable(target_id);
      if (components.get_editor().get_target_id() !== target_id) editor_parts.select_entity_by_id(target_id, true);
    });
    this.while_editing('actor:drag_start', ({ target_id }) => this.set_held(target_id, true));
    this.while_editing('actor:drag_end', ({ target_id, data }) => {
      this.set_held(target_id, false);
      const { x, y } = data.position;
      const record = record_of(target_id);
      // A click is no move.
      if (record && (record.x !== x || record.y !== y)) project_doc_ops.actor.set_actor_props(target_id, { x, y });
    });
    this.while_editing('actor:mouseover', ({ target_id }) => this.enter_actor(target_id));
    // A pointer at rest does not leave the actor whose scene goes.
    this.core.events.add_listener('scene:current_scene_changed', () => components.get_border_box().hide());
    this.while_editing('actor:mouseout', ({ target_id }) => {
      this.hide_co_editors();
      components.get_border_box().hide();
      const is_framed = components.get_editor().get_target_id() === target_id;
      if (co_editors_by_actor().has(target_id) && !is_framed)
        components.get_cooperation_container().show_box(target_id);
    });
  }

  /** While the hand holds it, an actor is half transparent, and its frame shows no buttons. */
  private set_held(actor_id: string, is_held: boolean) {
    this.core.data.get_internal_actor(actor_id)?.set_alpha(is_held ? 0.5 : 1);
    this.core.components.get_editor().set_btns_visible(!is_held && !record_of(actor_id)?.lock);
    this.core.render();
  }

  private enter_actor(actor_id: string) {
    const actor = this.core.data.get_internal_actor(actor_id);
    if (!actor) return;
    const { components } = this.core;
    components.get_cooperation_container().hide_box(actor_id);
    if (components.get_editor().get_is_dragging()) {
      actor.set_cursor('none');
      components.get_border_box().hide();
      return;
    }
    actor.set_cursor(cursors.move);
    if (!record_of(actor_id)?.lock) components.get_border_box().set_target_actor(actor_id);
  }

  private listen_to_handles() {
    const { events, data, components } = this.core;
    this.while_editing('editor_rotate_btn:drag_end', ({ target_id }) => {
      const actor = data.get_internal_actor(target_id);
      if (!actor) return;
      report_click('舞台-旋转角色');
      project_doc_ops.actor.set_actor_props(target_id, { rotation: actor.get_rotation(), ...actor.get_position() });
    });
    this.while_editing('editor_scale_btn:drag_end', ({ target_id }) => {
      const actor = data.get_internal_actor(target_id);
      if (!actor) return;
      report_click('舞台-放缩角色');
      project_doc_ops.actor.set_actor_props(target_id, { scale: actor.get_scale().x * 100, ...actor.get_position() });
    });
    events.add_listener('editor_rotation_center:drag_end', ({ target_id }) => {
      const actor = data.get_internal_actor(target_id);
      if (!actor) return;
      const styles = actor.get_style_ids().flatMap((id) => {
        const style = actor.get_style(id);
        return style ? [{ id, rotate_center: style.pivot }] : [];
      });
      project_doc_ops.actor.set_actor_rotate_center(target_id, actor.get_position(), styles);
    });
    events.add_listener('editor_menu_btn:selected', ({ target_id, data: { position } }) => {
      show_actor_context_menu(this.core, components.get_editor(), target_id, { x: position.x, y: 0 - position.y });
    });
  }

  private listen_to_widgets() {
    const { events } = this.core;
    events.add_listener('timer:drag_end', ({ position }) => project_doc_ops.timer.set_timer_position(position));
    events.add_listener('timer_scale_btn:drag_end', (scale) => project_doc_ops.timer.set_timer_scale(scale));
    this.while_editing('video:drag_end', ({ target_id, data }) =>
      project_doc_ops.video.set_video_props(target_id, data.position),
    );
    this.while_editing('video_scale_btn:drag_end', ({ target_id, data: { scale, size } }) =>
      project_doc_ops.video.set_video_props(target_id, { scale: scale.x, ...size }),
    );
  }

  /** A click beside the actors first ends the moving of a rotation centre, then hides the frame. */
  private leave_frame() {
    const editor = this.core.components.get_editor();
    if (!editor.get_is_in_pivot_mode()) {
      this.hide_editor();
      return;
    }
    editor.toggle_pivot_mode(false);
    this.core.render();
  }

  private hide_co_editors() {
    clearTimeout(this.rest_timer);
    editor_parts.co_editing.hide_ot_users_tooltip();
  }

  /** Below the actor under the pointer it says who else is on it. */
  private show_co_editors({ x, y }: Point) {
    if (is_program_running() || !app_store.get_state().project_state.is_coll_work) return;
    const { app, data, components } = this.core;
    const framed = data.get_internal_actor(components.get_editor().get_target_id() ?? '');
    const outlined = data.get_internal_actor(components.get_border_box().get_target_actor() ?? '');
    const actor = outlined ?? (framed?.hit_test(x, y) ? framed : undefined);
    const user_list = actor && co_editors_by_actor().get(actor.id);
    if (!user_list) return;
    const centre = actor.get_graph_center();
    const corner = { x: centre.x - actor.get_width() / 2, y: centre.y + actor.get_height() / 2 + 4 };
    const { left, top, right, bottom } = app.get_view().getBoundingClientRect();
    editor_parts.co_editing.update_ot_users_tooltip({
      ...app.stage_to_page_point(corner),
      user_list,
      bounds: { left, top, right, bottom },
    });
  }
}
