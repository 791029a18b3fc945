import { type Doc, insertOp, type JSONOp, type JSONOpList, type as json1, removeOp, replaceOp } from 'ot-json1';
import type { BlockDataJson } from '#plyk';

type Path = (string | number)[];

/** Changes a copy of an entity's scripts and keeps the operation that does the same to the project. */
export class ScriptEdit {
  /** As they are by now: the stored ones until something changes. */
  scripts: BlockDataJson;
  private op: JSONOp = null;

  constructor(stored: BlockDataJson) {
    this.scripts = stored;
  }

  /** Without a value the key goes. */
  set(path: Path, value?: unknown) {
    const key = path.at(-1) as string;
    const old = this.get_holder(path)[key];
    if (old === value) return;
    if (!this.op) this.scripts = structuredClone(this.scripts);
    const holder = this.get_holder(path);
    if (value === undefined) delete holder[key];
    else holder[key] = value;
    const change =
      value === undefined
        ? removeOp(path, old as Doc as boolean)
        : old === undefined
          ? insertOp(path, structuredClone(value) as Doc)
          : replaceOp(path, old as Doc, structuredClone(value) as Doc);
    this.op = json1.compose(this.op, change);
  }

  /** The record that has the last part of the path as a key. */
  private get_holder(path: Path) {
    const holder = path.slice(0, -1).reduce<unknown>((at, part) => (at as Record<string, unknown>)[part], this.scripts);
    return holder as Record<string, unknown>;
  }

  /** Nothing when nothing has changed. */
  get_op(): JSONOpList | undefined {
    return this.op ?? undefined;
  }
}
