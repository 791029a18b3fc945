import type { BlockOp } from '../change/block_ops.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import type { ProcedureManager } from './procedure_manager.ts';

/** Keeps the procedures right when co-editors change scripts, of any entity. */
export class ProcedurePlugin {
  /** `data` are the entity's scripts with the operation applied; the co-editor's editor has changed the calls too. */
  analyze_op_and_update(op: BlockOp, data: BlockDataJson, manager: ProcedureManager) {
    for (const part of (op as unknown[]).flat(Number.POSITIVE_INFINITY)) {
      if (typeof part === 'string' && !data.blocks[part]) manager.forget(part);
    }
    manager.load_from_json(data, false);
  }
}
