import { broadcast_manager } from '../broadcasts/broadcast_manager.ts';
import { open_document } from '../open_document.ts';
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
      queue_doc_task(() => {
        const scene_id = String(path[1]);
        // One that was moved comes without its name.
        if (typeof op.i === 'string') broadcast_manager.add_broadcast_effect(scene_id, op.i, Number(path[2]));
        else broadcast_manager.update_broadcast_effect(scene_id, open_document().broadcasts[scene_id] ?? []);
      }),
  },
  edit: {},
};
