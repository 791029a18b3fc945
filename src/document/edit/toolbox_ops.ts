import { type as json1 } from 'ot-json1';
import type { BlockShowState } from '../project_document.ts';
import type { DocOp } from '../store/doc_op.ts';
import { apply_ops, set, set_props } from './doc_ops.ts';

export const toolbox = {
  /** All switches as one operation: co-editors and the toolbox see one change. */
  set_toolbox_state(state: Partial<BlockShowState>) {
    apply_ops(set_props(['toolbox'], state).reduce<DocOp>((all, op) => json1.compose(all ?? null, op ?? null), null));
  },

  /** The category shown, by its key. */
  set_current_toolbox(category: string) {
    apply_ops(set(['extra', 'current_toolbox'], category));
  },

  /** What teacher mode hides from students: category keys and block types. */
  set_hidden_toolbox(categories: string[], blocks: string[]) {
    apply_ops(set(['hidden_toolbox'], { toolbox: categories, blocks }));
  },
};
