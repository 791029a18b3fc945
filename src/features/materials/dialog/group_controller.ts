/*
 * Carries out changes to the user's groups and keeps the dialog in step with them. Names are
 * checked first, then the request is sent, and the store is updated from its outcome. Most changes
 * to the group list end in `show_groups`, which keeps the same group in view even if its position
 * changed. Moving or deleting a material also updates the shown list, and a deleted one leaves the
 * choice too.
 */
import { is_online } from '#app/http/check_online.ts';
import {
  create_material_group,
  delete_material,
  delete_material_group,
  fetch_material_groups,
  move_material,
  rename_material_group,
  show_moved,
  show_name_accepted,
  sort_material_group,
} from '../api/group_api.ts';
import { is_name_error, type NameError, sanitize_group_name } from '../group_names.ts';
import {
  group_category,
  is_group_category,
  MAX_MATERIAL_GROUPS,
  type MaterialGroup,
  type MaterialItem,
  NEW_GROUP_CATEGORY,
} from '../material_library.ts';
import { show_material_toast } from '../material_toast.ts';
import { type DialogStore, shown_group } from './dialog_store.ts';
import type { MaterialChoice } from './material_choice.ts';
import type { MaterialList } from './material_list.ts';

/** Hears what is wrong with a name, or nothing when it is accepted, before any request is sent. */
type NameCallback = (error?: NameError) => void;

/** Changes the user's groups and moves materials between them. */
export function create_group_controller(store: DialogStore, list: MaterialList, choice: MaterialChoice) {
  /** The shown group stays shown wherever it is now; when it is gone, the one in its place is. */
  async function show_groups(groups: MaterialGroup[]) {
    // The shown group's id must be looked up before the new groups are stored, because a group
    // category is only a position and would then point at another group.
    const { chosen_category } = store.get();
    const shown_id = shown_group(store.get())?.id;
    if (!is_group_category(chosen_category)) return store.set({ groups });
    const index = groups.findIndex(({ id }) => id === shown_id);
    if (index >= 0) return store.set({ groups, chosen_category: group_category(index) });
    store.set({ groups });
    // The clamp keeps the category within the shorter list: with -4 chosen and 3 groups left,
    // Math.max(-4, -3) gives -3. Going through `choose_category` is needed here because another
    // group's contents must now be shown.
    await list.choose_category(Math.max(chosen_category, -groups.length));
  }

  // Offline the known groups are kept as they are.
  async function set_group_list() {
    if (is_online()) await show_groups(await fetch_material_groups());
  }

  /** Says so when there is none. */
  function has_room_for_group() {
    const has_room = store.get().groups.length < MAX_MATERIAL_GROUPS;
    if (!has_room) show_material_toast('material_dialog/dialog/num_of_grouo_exceeded', 'error');
    return has_room;
  }

  // Calls `on_result` exactly once, with the error or with undefined for an accepted name. Callers
  // must stop when this returns undefined.
  function accept_name(typed: string, on_result: NameCallback, current_name?: string) {
    const name = sanitize_group_name(typed, store.get().groups, current_name);
    on_result(is_name_error(name) ? name : undefined);
    return is_name_error(name) ? undefined : name;
  }

  return {
    set_group_list,
    has_room_for_group,

    /** Tells whether the group was created. */
    async create(typed: string, on_result: NameCallback, select_new = false) {
      const name = accept_name(typed, on_result);
      // The conditions run in order, so neither a refused name nor a full list leads to a request.
      // A result shorter than the typed text means that sanitizing took something out, which is
      // passed on for the notice.
      if (!name || !has_room_for_group() || !(await create_material_group(name, name.length < typed.length)))
        return false;
      await set_group_list();
      // Possible only after the refreshed list is stored, since the category refers to a position
      // in it.
      if (select_new) await list.choose_category(NEW_GROUP_CATEGORY);
      return true;
    },

    async rename(group: MaterialGroup, typed: string, on_result: NameCallback) {
      const name = accept_name(typed, on_result, group.name);
      if (!name) return;
      const with_replace = name.length < typed.length;
      // An unchanged name is told as accepted without a request. After a real rename the groups
      // are read again from the store, because they may have changed during the wait.
      if (name === group.name) show_name_accepted('rename', with_replace);
      else if (await rename_material_group(group.id, name, with_replace))
        store.set({ groups: store.get().groups.map((one) => (one.id === group.id ? { ...one, name } : one)) });
    },

    async delete(group: MaterialGroup) {
      if (await delete_material_group(group.id)) await set_group_list();
    },

    /** The new order is shown at once; the server's list then confirms or undoes it. */
    async sort_group(from: number, to: number) {
      const { groups } = store.get();
      const moved = groups[from];
      if (!moved) return;
      // `to` is the position in the finished order: moving A from 0 to 2 in [A, B, C] gives [B, C]
      // and then [B, C, A]. `toSpliced` copies, so `groups` still holds the old order for undoing
      // a failed sort.
      await show_groups(groups.toSpliced(from, 1).toSpliced(to, 0, moved));
      if (await sort_material_group(moved.id, to)) await set_group_list();
      else await show_groups(groups);
    },

    async move(item: MaterialItem, target: MaterialGroup) {
      // Moving to the group that is already shown changes nothing, so only the notice appears.
      // Otherwise the list is loaded anew, as the material has left it.
      if (target.id === shown_group(store.get())?.id) show_moved(target);
      else if (await move_material(item.id, target)) await list.reset_content();
    },

    async delete_group_item({ id }: MaterialItem) {
      // Nothing changes locally unless the server deleted it. Then it leaves the choice as well,
      // so that it cannot be confirmed afterwards.
      if (!(await delete_material(id, shown_group(store.get())))) return;
      choice.remove_item(id);
      await list.remove_item(id);
    },
  };
}
