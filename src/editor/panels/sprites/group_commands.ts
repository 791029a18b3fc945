/** What the tabs of groups do with the project. */

import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { delete_actor } from '#document/entities/actors.ts';
import { add_or_tell } from '#document/entities/add_or_tell.ts';
import { unique_group_name } from '#document/entities/entity_names.ts';
import { copy_group, delete_group, get_actor_group, ungroup } from '#document/entities/groups.ts';
import { is_removal_refused } from '#document/entities/workspace_lock.ts';
import { truncate_name } from '#document/naming/name_rules.ts';
import { rename } from '#document/naming/take_name.ts';
import { open_document } from '#document/open_document.ts';
import { is_named_in_scripts, will_be_missed } from '#document/references/block_data_references.ts';
import { remove_unless_in_use } from '#document/remove_unless_in_use.ts';
import { is_element_used_by_others } from '#features/presence/coll_conflict_map.ts';
import { request_stop, stop_if_running } from '#runtime/control/run_control.ts';
import { ask_before_removal } from '#ui_kit/dialogs/ask_before_removal.ts';

const TITLE_NAME_LENGTH = 10;

const current_scene = () => app_store.get_state().theatre_state.current_scene;

/** Makes a group of an actor that stands alone, named after it. */
export function create_group(actor_id: string) {
  const { actors, groups } = open_document().theatre;
  const [actor, group] = [actors[actor_id], groups[get_actor_group(actor_id)]];
  // A co-editor may have put it into a group while the menu was open.
  if (!actor || !group || group.is_group) return;
  const ending = get_intl().formatMessage({ id: 'sprites/group/new_group' });
  // Most languages bring the blank they need, or need none.
  const name = unique_group_name(actor.name + (/^[A-Za-z]/.test(ending) ? ' ' : '') + ending);
  const visible = actor.editable_in_tuition_mode !== false;
  project_doc_ops.group.set_group(group.id, { is_group: true, name, visible });
}

export const rename_group = (id: string, typed: string) =>
  rename(open_document().theatre.groups[id], typed, unique_group_name, (name) => {
    stop_if_running();
    project_doc_ops.group.set_group(id, { name });
  });

export const set_fold = (id: string, is_fold: boolean) => project_doc_ops.group.set_group(id, { is_fold });

export function add_copy_of_group(id: string) {
  add_or_tell(copy_group(id, current_scene()));
}

/** Blocks can name a group: then only when the user is sure. */
export function take_group_apart(id: string) {
  const take_apart = () => {
    stop_if_running();
    ungroup(id, current_scene());
  };
  if (!is_named_in_scripts('group', id)) return take_apart();
  const name = 'sprites/group/context_menu/ungroup';
  ask_before_removal({
    intl_title: get_intl().formatMessage({ id: name }),
    tips: ['sprites/delete/used'],
    remove: { text: name },
    keep: { text: 'sprites/group/cancel' },
    on_remove: take_apart,
  });
}

/** Removes a group with its actors; an empty one that no block names without a question. */
export function remove_group_and_actors(id: string) {
  const group = open_document().theatre.groups[id];
  if (!group) return;
  // Anew each time: a co-editor may take an actor away, or take up scripts, while a question is open.
  const members = () => open_document().theatre.groups[id]?.actors ?? [];
  // What a teacher has hidden from the class stays, and what a co-editor puts there meanwhile, and the group with it.
  const { can_edit_actor_in_tuition_mode } = editor_parts.tuition;
  const actor_ids = () =>
    members().filter((actor) => group.actors.includes(actor) && can_edit_actor_in_tuition_mode(actor));
  const is_refused = () => is_removal_refused(actor_ids());
  if (is_refused()) return;
  stop_if_running();
  const delete_now = () => {
    if (is_refused()) return;
    request_stop();
    const is_in_use = (actor: string) => is_element_used_by_others(actor, CollElementType.Entity);
    const actor_in_use = actor_ids().find(is_in_use) ?? '';
    const remove = () => {
      if (is_refused()) return;
      if (actor_ids().length < members().length) actor_ids().forEach(delete_actor);
      else delete_group(group.is_group, id, current_scene());
    };
    remove_unless_in_use(CollElementType.Entity, actor_in_use, remove);
  };
  const is_empty = group.actors.length === 0;
  const is_used = will_be_missed([id, ...actor_ids()]);
  if (is_empty && !is_used) {
    delete_now();
    return;
  }
  const name = truncate_name(group.name, TITLE_NAME_LENGTH);
  ask_before_removal({
    intl_title: get_intl().formatMessage({ id: 'sprites/group/delete_title' }, { name }),
    tips: [!is_empty && 'sprites/group/delete_tips', is_used && 'sprites/delete/used'],
    remove: { text: 'sprites/group/delete', data_report: '分组-删除分组与角色' },
    keep: { text: 'sprites/group/cancel' },
    on_remove: delete_now,
  });
}
