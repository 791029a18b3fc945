import { open_document } from '../open_document.ts';
import { apply_ops, insert, remove, set_order } from './doc_ops.ts';

export const broadcast = {
  add_broadcast(scene_id: string, name: string) {
    const names = open_document().broadcasts[scene_id];
    apply_ops(names ? insert(['broadcasts', scene_id, names.length], name) : insert(['broadcasts', scene_id], [name]));
  },

  updata_broadcast(scene_id: string, names: string[]) {
    apply_ops(...set_order(['broadcasts', scene_id], names));
  },

  remove_broadcast_by_scene(scene_id: string) {
    if (open_document().broadcasts[scene_id]) apply_ops(remove(['broadcasts', scene_id]));
  },
};
