import type { BlockOp } from '../change/block_ops.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import type { ProcedureManager } from './procedure_manager.ts';

/** Keeps the procedures right when co-editors change scripts, of any entity. */
export class ProcedurePlugin {
  /** `op` may be several; `data` are the entity's scripts with them. */
  analyze_op_and_update(op: BlockOp, data: BlockDataJson, manager: ProcedureManager) {
    const parts = (op as unknown[]).flat(Number.POSITIVE_INFINITY);
    // Paths name blocks, and so do the keys of what is put in. Other words among them do no harm.
    const ids = parts.flatMap((part) => {
      if (typeof part !== 'object') return String(part);
      const { i } = part as { i?: { blocks?: object } };
      return typeof i === 'object' ? Object.keys({ ...i, ...i?.blocks }) : [];
    });
    manager.note_stored(ids, data);
  }
}
