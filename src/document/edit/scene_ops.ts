import { open_document } from '../open_document.ts';
import type { SceneRecord } from '../project_document.ts';
import { apply_ops, insert, move, remove, set, set_props } from './doc_ops.ts';

export const scene = {
  /** Adds a scene, as the last one unless told otherwise. */
  add_scene(scene: SceneRecord, index = open_document().theatre.scenes_order.length) {
    apply_ops(insert(['theatre', 'scenes', scene.id], scene), insert(['theatre', 'scenes_order', index], scene.id));
  },

  remove_scene(scene_id: string, index: number) {
    apply_ops(remove(['theatre', 'scenes_order', index]), remove(['theatre', 'scenes', scene_id]));
  },

  set_scene_props_value(scene_id: string, props: Partial<SceneRecord>) {
    apply_ops(...set_props(['theatre', 'scenes', scene_id], props));
  },

  move_scene(from: number, to: number) {
    apply_ops(move(['theatre', 'scenes_order', from], ['theatre', 'scenes_order', to]));
  },

  /** The stage size of the whole project. */
  set_scene_scale(width: number, height: number) {
    apply_ops(set(['size'], { width, height }));
  },
};
