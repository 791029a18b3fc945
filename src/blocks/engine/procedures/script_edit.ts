import { type Doc, insertOp, removeOp, replaceOp } from 'ot-json1';
import type { BlockDataJson, BlockOp } from '#plyk';

type Path = (string | number)[];

/** Changes a copy of an entity's scripts and notes the operations that do the same to the project. */
export class ScriptEdit {
  /** As they are by now: the stored ones until something changes. */
  scripts: BlockDataJson;
  /** One for each value: joining many of them takes far longer than applying them. */
  readonly ops: BlockOp[] = [];

  constructor(stored: BlockDataJson) {
    this.scripts = stored;
  }

  /** Without a value the key goes. */
  set(path: Path, value?: unknown) {
    const key = path.at(-1) as string;
    const old = this.get_holder(path)[key];
    if (old === value) return;
    if (this.ops.length === 0) this.scripts = structuredClone(this.scripts);
    const holder = this.get_holder(path);
    if (value === undefined) delete holder[key];
    else holder[key] = value;
    const change =
      value === undefined
        ? removeOp(path, old as Doc as boolean)
        : old === undefined
          ? insertOp(path, structuredClone(value) as Doc)
          : replaceOp(path, old as Doc, structuredClone(value) as Doc);
    if (change) this.ops.push(change);
  }

  /** The record that has the last part of the path as a key. */
  private get_holder(path: Path) {
    const holder = path.slice(0, -1).reduce<unknown>((at, part) => (at as Record<string, unknown>)[part], this.scripts);
    return holder as Record<string, unknown>;
  }
}
