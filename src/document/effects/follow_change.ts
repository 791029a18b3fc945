import { editor_parts } from '../editor_parts.ts';
import { local_variables_of } from '../entities/local_variables.ts';
import { get_scene_actor_ids } from '../entities/scene_actors.ts';
import type { ActorRecord, SceneRecord, TheatreRecord } from '../project_document.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import type { EffectCallback, EffectContext } from '../store/project_doc_adapter.ts';
import { mirror_theatre_record, type TheatreRecordKind } from '../theatre/theatre_mirror.ts';

/**
 * Queues what follows a change: first the stage, the workspace and the other parts, so that a panel which
 * redraws finds them ready, then the store. The store follows the document even when one of those parts fails.
 */
export function follow_change(bring_parts_in_line: () => unknown, bring_store_in_line: () => void) {
  queue_doc_task(async () => {
    try {
      await bring_parts_in_line();
    } finally {
      bring_store_in_line();
    }
  });
}

/** An effect on the theatre record, or a field of it, that the path names. */
export const record_changed =
  (kind: TheatreRecordKind, bring_parts_in_line?: (id: string, context: EffectContext) => unknown): EffectCallback =>
  (context) => {
    const id = String(context.path[2]);
    follow_change(
      () => bring_parts_in_line?.(id, context),
      () => mirror_theatre_record(kind, id),
    );
  };

/** An effect on a theatre record that leaves the document; it gets the record as it was. */
export const record_removed = <K extends TheatreRecordKind>(
  kind: K,
  clean_up: (id: string, removed: TheatreRecord[K][string] | undefined, context: EffectContext) => unknown,
): EffectCallback =>
  on_removal(
    record_changed(kind, (id, context) => {
      const records = context.before.theatre[kind] as Record<string, TheatreRecord[K][string]>;
      return clean_up(id, records[id], context);
    }),
  );

/** For values that leave their place: the first half of a replace is no removal. */
export const on_removal =
  (effect: EffectCallback): EffectCallback =>
  (context) => {
    if (context.op.is_pure_remove) effect(context);
  };

/** Stacks the actors of a scene as its groups list them, the first on top. */
export const update_stage_order = (scene_id: string) =>
  editor_parts.stage.update_actors_order(scene_id, get_scene_actor_ids(scene_id).toReversed());

/** The monitors of an actor's or a scene's own variables show its name too. */
export function rename_own_monitors(owner_id: string) {
  for (const { id, name } of local_variables_of([owner_id])) editor_parts.stage.set_variable_name(id, name);
}

/** Forgets the procedures that a removed entity defined; blocks that call them show it. */
export function forget_procedures({ block_data_json }: SceneRecord | ActorRecord) {
  if (!block_data_json) return;
  const { procedures } = editor_parts;
  for (const procedure of procedures.delete_from_json(block_data_json)) procedures.update_callers_disabled(procedure);
}
