import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { copy_actor } from '#document/entities/actors.ts';
import { add_or_tell } from '#document/entities/add_or_tell.ts';
import { get_actor_group } from '#document/entities/groups.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { open_document } from '#document/open_document.ts';
import type { Point } from '#document/project_document.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import type { StageActor } from '../actors/stage_actor.ts';
import type { StageCore } from '../core/stage_core.ts';
import { type ActorEditor, BUTTON_SIZE } from '../widgets/actor_editor.ts';
import { tell_own_actor } from './co_editors.ts';

const MENU_WIDTH = 105;

/** The actor turns around the middle of its image again, in every style, and the image stays where it is. */
function reset_rotation_center(actor: StageActor) {
  const rotate_center = { x: 0, y: 0 };
  const styles = actor.get_style_ids().map((id) => ({ id, rotate_center }));
  project_doc_ops.actor.set_actor_rotate_center(actor.id, actor.get_center_position(), styles);
}

/** Opens the menu of an actor beside a point of the stage, which counts from the view's centre with y down. */
export function show_actor_context_menu({ app, data }: StageCore, editor: ActorEditor, actor_id: string, point: Point) {
  report_click('舞台-角色操作');
  const { theatre } = open_document();
  const group = theatre.groups[get_actor_group(actor_id)];
  const scene_id = app_store.get_state().theatre_state.current_scene;
  if (!group || !theatre.scenes[scene_id]) return;
  const layers = group.is_group ? group.actors : get_scene_actor_ids(scene_id);

  const move_to = (edge: 'top' | 'bottom') => {
    const move = (ids: string[] = [], id: string) => {
      const others = ids.filter((other) => other !== id);
      // A co-editor may have taken it elsewhere since the menu opened.
      if (others.length === ids.length) return ids;
      return edge === 'top' ? [id, ...others] : [...others, id];
    };
    const { groups, scenes } = open_document().theatre;
    if (group.is_group) project_doc_ops.group.set_group(group.id, { actors: move(groups[group.id]?.actors, actor_id) });
    else project_doc_ops.group.set_group_order_in_scene(scene_id, move(scenes[scene_id]?.group_order, group.id));
  };
  const layer_item = (edge: 'top' | 'bottom', is_there: boolean) => ({
    text: `theatre/menu_item/set_${edge}_layer${group.is_group ? '_in_group' : ''}`,
    disable: is_there,
    data_report: `舞台-移至${group.is_group ? '组内' : ''}${edge === 'top' ? '最上层' : '最下层'}`,
    on_click: () => move_to(edge),
  });

  const place = app.stage_to_page_point(point);
  const scale = app.get_theatre_panel_scale();
  // On the button, the menu would take the second press of a double click.
  const gap = Math.max(20 / scale, BUTTON_SIZE / 2);
  app_store.dispatch(
    show_context_menu({
      x: place.x <= MENU_WIDTH ? place.x + 20 / scale : place.x - (MENU_WIDTH + 10 / scale),
      y: place.y + gap,
      y_end: place.y - gap,
      enable_mouse_event: false,
      menu_items: [
        {
          text: 'theatre/menu_item/change_rotation_center',
          data_report: '舞台-修改中心点',
          on_click: () => {
            tell_own_actor(actor_id);
            editor.toggle_pivot_mode(true);
            app.render();
          },
        },
        {
          text: 'theatre/menu_item/reset_rotation_center',
          data_report: '舞台-重置中心点',
          on_click: () => {
            const actor = data.get_internal_actor(actor_id);
            if (actor) reset_rotation_center(actor);
          },
        },
        {
          text: 'theatre/menu_item/copy_actor',
          data_report: '舞台-复制角色',
          on_click: () => add_or_tell(copy_actor(actor_id)),
        },
        layer_item('top', layers[0] === actor_id),
        layer_item('bottom', layers.at(-1) === actor_id),
      ],
    }),
  );
}
