import type { Doc, JSONOpList } from 'ot-json1';
import { apply_ops, format_op_path } from '#coll';
import type { BlockDataJson } from '#plyk';
import type { ActorRecord, DocExtra, ProjectDocument } from '../project_document.ts';
import { type DocChange, type DocOpList, type DocPath, decompose_op_tree, is_block_op } from './doc_op.ts';
import { drop_invalid_ids } from './drop_invalid_ids.ts';
import { without_resource_data } from './resource_data.ts';

/** What an effect learns of one change. */
export type EffectContext = {
  op: DocChange['op'];
  path: DocPath;
  /** The document without the list of operations that the change is part of. */
  before: ProjectDocument;
  /** True when a co-editor made the change. */
  fromServer: boolean;
  /** The co-editor, where known. */
  userId?: string;
  ot_adapter: ProjectDocAdapter;
};
export type EffectCallback = (context: EffectContext) => void;
type EffectKind = 'pick' | 'drop' | 'edit';

/** Path template -> what follows when a value leaves that place, enters it, or is edited in place. */
export type EffectTable = Record<EffectKind, Record<string, EffectCallback>>;

/** Takes the operations of whole subtrees that no table lists path by path. */
export type SubtreeEffect = (op: JSONOpList, fromServer: boolean) => void;

/** Hears of local changes when the document has them, before their effects run. */
type DocObserver = { edited(ops: DocOpList): void; replaced(doc: ProjectDocument | null): void };

/** Without an effect, nothing but the document has these. */
const SILENT_FIELD = /^theatre\/(scenes|actors|groups)\/:id\/\w+$/;

/**
 * Holds the project document. Every change is a list of operations given to `applyOpFromIDE`;
 * the effects registered here bring the store, the stage and the workspace in line afterwards.
 */
export class ProjectDocAdapter {
  private doc: ProjectDocument | null = null;
  private readonly effects: Record<EffectKind, Map<string, { triggerSource: string; cb: EffectCallback }>> = {
    pick: new Map(),
    drop: new Map(),
    edit: new Map(),
  };
  private readonly observers = new Set<DocObserver>();
  private subtree_effects: { blocks?: SubtreeEffect; toolbox?: SubtreeEffect } = {};

  /** The document itself, never a copy: read it and never change it. Null before the first load. */
  getDoc(): ProjectDocument | null {
    return this.doc;
  }

  setDoc(doc: ProjectDocument | null) {
    this.doc = doc;
  }

  /** Gives the function that ends it. */
  observe(observer: DocObserver) {
    this.observers.add(observer);
    return () => void this.observers.delete(observer);
  }

  clearDoc() {
    this.replace(null);
  }

  /**
   * Takes a loaded document in place of the one held, with its lists repaired and without image and sound data. One
   * that co-editors hold too stays as it is: positions must mean the same everywhere.
   */
  createDocFromTPX(doc: ProjectDocument, is_shared = false) {
    const extra: DocExtra = { current_drag: '', current_toolbox: '', user_state: {} };
    this.replace(is_shared ? doc : { ...without_resource_data(drop_invalid_ids(doc)), extra });
  }

  private replace(doc: ProjectDocument | null) {
    this.setDoc(doc);
    for (const observer of this.observers) observer.replaced(doc);
  }

  /** A copy of the scripts of an actor or scene; callers may change it. */
  getWorkspaceDataJsonById(entity_id: string): BlockDataJson | undefined {
    const theatre = this.doc?.theatre;
    return structuredClone((theatre?.actors[entity_id] ?? theatre?.scenes[entity_id])?.block_data_json);
  }

  /** The one way to change the project. A list that cannot be applied as a whole changes nothing. */
  applyOpFromIDE(ops: DocOpList) {
    const before = this.doc;
    if (!before) return;
    try {
      this.apply(before, ops);
    } catch (error) {
      console.error('applyOpFromIDE error', error, ops);
      return;
    }
    for (const observer of this.observers) observer.edited(ops);
    this.runEffects(ops, before);
  }

  /** A co-editor's change. Throws, and changes nothing, when it does not fit. */
  applyOpFromServer(ops: DocOpList, user_id?: string) {
    const before = this.doc;
    if (!before) throw new Error('No project is open.');
    this.apply(before, ops);
    this.runEffects(ops, before, true, user_id);
  }

  private apply(doc: ProjectDocument, ops: DocOpList) {
    this.setDoc(apply_ops(doc as unknown as Doc, ops) as unknown as ProjectDocument);
  }

  /** Binds each template of a table, which may have one callback of each kind in the whole program. */
  registerEffects(table: EffectTable, source: string) {
    for (const kind of ['pick', 'drop', 'edit'] as const) {
      for (const [template, cb] of Object.entries(table[kind])) {
        const earlier = this.effects[kind].get(template);
        if (earlier) {
          throw new Error(
            `${source} is trying to register op effect on path: ${kind} - ${template}, which had been register by ${earlier.triggerSource}. This can't be done for now. Remove one of them to make sure one type.formattedPath match only one effect.`,
          );
        }
        this.effects[kind].set(template, { triggerSource: source, cb });
      }
    }
  }

  /** Scripts and toolbox switches change as subtrees: their operations never reach the tables. */
  register_subtree_effects(effects: { blocks?: SubtreeEffect; toolbox?: SubtreeEffect }) {
    Object.assign(this.subtree_effects, effects);
  }

  /** Runs what follows from operations that the document already holds. An effect that fails stops no other. */
  private runEffects(ops: DocOpList, before: ProjectDocument, fromServer = false, userId?: string) {
    for (const op of ops) {
      if (!op) continue;
      if (is_block_op(op)) attempt(() => this.subtree_effects.blocks?.(op, fromServer));
      else if (op[0] === 'toolbox') attempt(() => this.subtree_effects.toolbox?.(op, fromServer));
      else {
        const changes = decompose_op_tree(op);
        for (const kind of ['pick', 'drop', 'edit'] as const) {
          for (const change of changes[kind])
            this.matchEffect(kind, { ...change, before, fromServer, userId, ot_adapter: this });
        }
      }
    }
  }

  /** Whether the editor can go along with these operations; if not, the document that they lead to must be opened. */
  can_follow(ops: JSONOpList[]) {
    const has_effect = (kind: EffectKind, { path }: DocChange) => {
      const place = format_op_path(path);
      return this.effects[kind].has(place) || SILENT_FIELD.test(place);
    };
    const scenes = new Set(Object.keys(this.doc?.theatre.scenes ?? {}));
    /** The stage takes no actor before its scene. */
    const is_too_early = ({ path, op }: DocChange) => {
      const [kind, id] = path.length === 3 ? path.slice(1) : [];
      if (kind === 'scenes') scenes.add(String(id));
      return kind === 'actors' && !scenes.has((op.i as ActorRecord).scene);
    };
    return ops.every((op) => {
      if (is_block_op(op) || op[0] === 'toolbox') return true;
      const { pick, drop, edit } = decompose_op_tree(op);
      const removed = pick.filter(({ op }) => 'r' in op && op.is_pure_remove);
      return (
        !drop.some(is_too_early) &&
        removed.every((change) => has_effect('pick', change)) &&
        [...drop, ...edit].every((change) => has_effect('drop', change))
      );
    });
  }

  private matchEffect(kind: EffectKind, context: EffectContext) {
    const effect = this.effects[kind].get(format_op_path(context.path));
    if (effect) attempt(() => effect.cb(context));
  }
}

function attempt(effect: () => void) {
  try {
    effect();
  } catch (error) {
    console.error('An effect of a document change failed', error);
  }
}
