/*
 * Places, scales and removes the project's one stage timer; adding writes the whole record over an
 * existing one, while the setters change a single field.
 */
import type { Point } from '../project_document.ts';
import { apply_ops, remove, set } from './doc_ops.ts';

export const timer = {
  set_timer_position(position: Point) {
    apply_ops(set(['theatre', 'timer', 'position'], position));
  },

  set_timer_scale(scale: number) {
    apply_ops(set(['theatre', 'timer', 'scale'], scale));
  },

  add_timer(position: Point, scale: number) {
    apply_ops(set(['theatre', 'timer'], { position, scale }));
  },

  remove_timer() {
    apply_ops(remove(['theatre', 'timer']));
  },
};
