import type { GroupRecord } from '#document/project_document.ts';
import type { TheatreActor } from '#document/theatre/theatre_records.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';

type Theatre = {
  groups: Record<string, GroupRecord>;
  actors: Record<string, Pick<TheatreActor, 'editable_in_tuition_mode'>>;
};

export type ShownGroup = { group: GroupRecord; actor_ids: string[] };

/** The groups of a scene with their actors, top first. A class sees only what its teacher has left in view. */
export function get_shown_groups(group_order: string[], { groups, actors }: Theatre, mode: TuitionMode): ShownGroup[] {
  const is_shown = (id: string) =>
    actors[id] !== undefined && (mode !== TuitionMode.STUDENT || actors[id].editable_in_tuition_mode !== false);
  return group_order.flatMap((id) => {
    const group = groups[id];
    if (!group) return [];
    const actor_ids = group.actors.filter(is_shown);
    const is_in_view = group.is_group ? mode !== TuitionMode.STUDENT || group.visible : actor_ids.length > 0;
    return is_in_view ? [{ group, actor_ids }] : [];
  });
}
