import { type Doc, insertOp, removeOp, replaceOp } from 'ot-json1';
import { type BlockDataJson, type BlockOp, is_deep_equal } from '#plyk';

type Path = (string | number)[];

/** The value at a path before and after; undefined where there is none. */
export type Step = { path: Path; before: unknown; after: unknown };

/** Changes a copy of an entity's scripts and notes the operations that do the same to the project. */
export class ScriptEdit {
  /** As they are by now: the stored ones until something changes. */
  scripts: BlockDataJson;
  readonly steps: Step[] = [];

  constructor(stored: BlockDataJson) {
    this.scripts = stored;
  }

  /** One for each value: joining many of them takes far longer than applying them. */
  get ops(): BlockOp[] {
    return this.steps.flatMap(({ path, before, after }) => {
      if (after === undefined) return [removeOp(path, before as Doc as boolean)];
      return [before === undefined ? insertOp(path, after as Doc) : replaceOp(path, before as Doc, after as Doc)];
    }) as BlockOp[];
  }

  /** Without a value the key goes. */
  set(path: Path, value?: unknown) {
    const key = path.at(-1) as string;
    const before = this.get(path);
    if (before === value) return;
    if (this.steps.length === 0) this.scripts = structuredClone(this.scripts);
    const holder = this.get(path.slice(0, -1)) as Record<string, unknown>;
    if (value === undefined) delete holder[key];
    else holder[key] = value;
    this.steps.push({ path, before, after: structuredClone(value) });
  }

  /** Takes back what an earlier edit did, unless something of it has changed since. */
  take_back(steps: Step[]): boolean {
    const is_as_left = steps.every(({ path, after }) => is_deep_equal(this.get(path), after));
    if (is_as_left) for (const { path, before } of steps.toReversed()) this.set(path, structuredClone(before));
    return is_as_left;
  }

  private get(path: Path) {
    return path.reduce<unknown>((at, part) => (at as Record<string, unknown> | undefined)?.[part], this.scripts);
  }
}
