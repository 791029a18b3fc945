import { type Doc, insertOp, type JSONOp, type JSONOpList, type as json1, removeOp, replaceOp } from 'ot-json1';
import type { BlockDataJson } from '#plyk';

type Path = (string | number)[];

/** Changes the scripts of one entity in place and keeps the operation that does the same to the project. */
export class ScriptEdit {
  readonly scripts: BlockDataJson;
  private op: JSONOp = null;

  constructor(scripts: BlockDataJson) {
    this.scripts = scripts;
  }

  /** Without a value the key goes. */
  set(path: Path, value?: unknown) {
    const key = path.at(-1) as string;
    const record = path.slice(0, -1).reduce<unknown>((at, part) => (at as Record<string, unknown>)[part], this.scripts);
    const holder = record as Record<string, unknown>;
    const old = holder[key];
    if (old === value) return;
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

  /** Nothing when nothing has changed. */
  get_op(): JSONOpList | undefined {
    return this.op ?? undefined;
  }
}
