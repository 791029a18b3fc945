import { entity_of_now } from '../builders/entity_of_now.ts';
import { open_document } from '../open_document.ts';
import type { ActorRecord, GroupRecord, Point } from '../project_document.ts';
import { apply_ops, insert, move, remove, remove_record, set, set_props } from './doc_ops.ts';

export const actor = {
  /** Adds an actor in a group of its own, on top of its scene unless told otherwise. */
  add_actor(actor: ActorRecord, group: GroupRecord, scene_id: string, index = 0) {
    apply_ops(
      insert(['theatre', 'actors', actor.id], actor),
      insert(['theatre', 'groups', group.id], group),
      insert(['theatre', 'scenes', scene_id, 'group_order', index], group.id),
    );
  },

  add_actors_by_copy(actors: ActorRecord[]) {
    apply_ops(...actors.map((actor) => insert(['theatre', 'actors', actor.id], actor)));
  },

  copy_actor_in_group(actor: ActorRecord, group_id: string, index?: number) {
    const group = open_document().theatre.groups[group_id];
    if (!group) return;
    apply_ops(
      insert(['theatre', 'actors', actor.id], actor),
      insert(['theatre', 'groups', group_id, 'actors', index ?? group.actors.length], actor.id),
    );
  },

  remove_actor_in_group(actor_id: string, group_id: string) {
    const { actors, groups } = open_document().theatre;
    const index = groups[group_id]?.actors.indexOf(actor_id) ?? -1;
    const record = actors[actor_id];
    if (!record || index < 0) return;
    apply_ops(
      remove(['theatre', 'actors', actor_id], entity_of_now(record)),
      remove(['theatre', 'groups', group_id, 'actors', index]),
    );
  },

  remove_actors(actor_ids: string[]) {
    apply_ops(...actor_ids.map((id) => remove_record('actors', id)));
  },

  set_actor_props(actor_id: string, props: Partial<ActorRecord>) {
    apply_ops(...set_props(['theatre', 'actors', actor_id], props));
  },

  /** Moves an actor together with the rotation centres of its styles, so that the image stays where it is. */
  set_actor_rotate_center(actor_id: string, position: Point, styles: { id: string; rotate_center: Point }[]) {
    apply_ops(
      ...set_props(['theatre', 'actors', actor_id], { x: position.x, y: position.y }),
      ...styles.map((style) => set(['theatre', 'styles', style.id, 'rotate_center'], style.rotate_center)),
    );
  },

  move_actor(from_group: string, from_index: number, to_group: string, to_index: number) {
    const { groups } = open_document().theatre;
    if (!groups[from_group] || !groups[to_group]) return;
    apply_ops(
      move(
        ['theatre', 'groups', from_group, 'actors', from_index],
        ['theatre', 'groups', to_group, 'actors', to_index],
      ),
    );
  },
};
