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

  /** The stage size of the whole project. On a stage of another shape every background covers it, from its middle. */
  set_scene_scale(width: number, height: number) {
    const { size, theatre } = open_document();
    const is_same_shape = width * size.height === height * size.width;
    const backgrounds = is_same_shape ? [] : Object.values(theatre.scenes).flatMap(({ styles }) => styles);
    apply_ops(
      set(['size'], { width, height }),
      ...backgrounds
        .filter((id) => theatre.styles[id])
        .flatMap((id) => set_props(['theatre', 'styles', id], { rotate_center: { x: 0, y: 0 }, adaptive: true })),
    );
  },
};
