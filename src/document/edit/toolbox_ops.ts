import { type as json1 } from 'ot-json1';
import { open_document } from '../open_document.ts';
import type { BlockShowState } from '../project_document.ts';
import type { DocOp } from '../store/doc_op.ts';
import { apply_ops, insert, set, set_props } from './doc_ops.ts';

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
    const hidden = { toolbox: categories, blocks };
    const known = open_document().hidden_toolbox;
    if (!known) apply_ops(insert(['hidden_toolbox'], hidden));
    // Every save writes them: unchanged ones must not count as an edit, after which co-editors save again.
    else if (`${known.toolbox}/${known.blocks}` !== `${categories}/${blocks}`)
      apply_ops(...set_props(['hidden_toolbox'], hidden));
  },
};
