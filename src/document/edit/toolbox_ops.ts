import { type as json1 } from 'ot-json1';
import type { BlockShowState, ToolboxSwitch } from '../project_document.ts';
import type { DocOp } from '../store/doc_op.ts';
import { apply_ops, set, set_props, value_at } from './doc_ops.ts';

/** Goes along with a new record that only its category shows: a co-editor may have switched that off meanwhile. */
export const switch_on = (name: ToolboxSwitch): DocOp =>
  value_at(['toolbox', name]) ? null : set(['toolbox', name], true);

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
