import { broadcast_manager } from '../broadcasts/broadcast_manager.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import type { EffectTable } from '../store/project_doc_adapter.ts';
import { on_removal } from './follow_change.ts';

/** The messages of each scene, which the menus of blocks offer. */
export const broadcast_effects: EffectTable = {
  pick: {
    'broadcasts/:id': on_removal(({ path }) =>
      queue_doc_task(() => broadcast_manager.remove_broadcast_by_scene_effect(String(path[1]))),
    ),
    'broadcasts/:id/:d': on_removal(({ path }) =>
      queue_doc_task(() => broadcast_manager.remove_broadcast_effect(String(path[1]))),
    ),
  },
  drop: {
    'broadcasts/:id': ({ path, op }) =>
      queue_doc_task(() => broadcast_manager.update_broadcast_effect(String(path[1]), op.i as string[])),
    'broadcasts/:id/:d': ({ path, op }) =>
      queue_doc_task(() => broadcast_manager.add_broadcast_effect(String(path[1]), op.i as string, Number(path[2]))),
  },
  edit: {},
};
