/** What the right mouse button offers on the cards and tabs of the sprite panel. */

import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { set_group_tuition_visible } from '#document/entities/groups.ts';
import { open_document } from '#document/open_document.ts';
import type { GroupRecord } from '#document/project_document.ts';
import type { TheatreActor } from '#document/theatre/theatre_records.ts';
import { action_send_save_backpack_request, BACKPACKTYPE } from '#features/backpack/backpack_actions.ts';
import { export_save_tpxp } from '#features/sprite_packages/export_save_tpxp.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { add_copy_of_actor } from './entity_commands.ts';
import { add_copy_of_group, create_group, remove_group_and_actors, take_group_apart } from './group_commands.ts';

const is_teacher = () => app_store.get_state().switch_mode_dialog_states.current_mode === TuitionMode.TEACHER;

export const rename_entry = (on_click: () => void, data_report?: string): IntlMenuEntry => ({
  text: 'sprites/context_menu/change_name',
  data_report,
  on_click,
});

function export_actor(id: string) {
  stop_if_running();
  void export_save_tpxp(id);
}

function uses_hardware_blocks(id: string) {
  workspace_panel.save_blocks();
  const manager = get_toolbox_manager();
  const needed = manager.get_toolbox_state_from_entity({ [id]: open_document().theatre.actors[id] ?? {} }, 'tpx');
  return Object.entries(needed).some(([name, is_needed]) => is_needed && manager.is_hardware_toolbox(name));
}

function add_to_backpack(entity_id: string) {
  const refuse = (content: string) => void app_store.dispatch(show_toast({ content }));
  if (app_store.get_state().project_state.is_coll_work)
    return refuse('sprites/context_menu/disabled_add_to_my_backpack');
  if (uses_hardware_blocks(entity_id)) return refuse('hardware/cannot_support_backpack');
  stop_if_running();
  app_store.dispatch(action_send_save_backpack_request({ entity_id, type: BACKPACKTYPE.MINE }));
}

export function get_actor_menu(actor: TheatreActor, is_in_group: boolean, rename: () => void): IntlMenuEntry[] {
  const { id, editable_in_tuition_mode: is_shown } = actor;
  const { ui_cfg } = app_store.get_state().common_state;
  return [
    { text: 'sprites/context_menu/copy', data_report: '角色栏-复制', on_click: () => add_copy_of_actor(id) },
    rename_entry(rename, '角色栏-右键改名'),
    {
      text: 'sprites/context_menu/create_group',
      data_report: '分组-创建分组',
      disable: is_in_group,
      on_click: () => create_group(id),
    },
    ui_cfg?.export_actor === true && {
      text: 'sprites/context_menu/export_sprite',
      data_report: '角色栏-导出角色',
      on_click: () => export_actor(id),
    },
    ui_cfg?.add_actor_to_backpack === true && {
      text: 'sprites/context_menu/add_to_my_backpack',
      data_report: '角色栏-添加到背包',
      on_click: () => add_to_backpack(id),
    },
    is_teacher() && 'divider',
    is_teacher() && {
      text: `sprites/context_menu/actor/set_${is_shown ? 'invisible' : 'visible'}`,
      data_report: '角色-是否可见',
      on_click: () => project_doc_ops.actor.set_actor_props(id, { editable_in_tuition_mode: !is_shown }),
    },
  ];
}

export const get_group_menu = ({ id, visible }: GroupRecord, rename: () => void): IntlMenuEntry[] => [
  { text: 'sprites/group/context_menu/copy_group', data_report: '分组-复制', on_click: () => add_copy_of_group(id) },
  { text: 'sprites/group/context_menu/rename_group', data_report: '分组-重命名分组', on_click: rename },
  {
    text: 'sprites/group/context_menu/ungroup',
    data_report: '分组-解除分组',
    on_click: () => take_group_apart(id),
  },
  { text: 'sprites/group/context_menu/delete_group', on_click: () => remove_group_and_actors(id) },
  is_teacher() && 'divider',
  is_teacher() && {
    text: `sprites/context_menu/group/set_${visible ? 'invisible' : 'visible'}`,
    data_report: '分组-是否可见',
    on_click: () => {
      stop_if_running();
      set_group_tuition_visible(id, !visible);
    },
  },
];
