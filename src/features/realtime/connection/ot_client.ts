import type { JSONOp, JSONOpList } from 'ot-json1';
import { rebase, workspace_of } from '#coll';

/** Local operations, and the workspace whose lock they need. */
export type Edit = { ops: JSONOpList[]; lock?: string };

/** Moves local edits and an operation of the server past each other. Gives the latter as it applies after them. */
export const move_past = (edits: Edit[], op: JSONOp): JSONOp =>
  edits.reduce((other, edit) => {
    const { own, theirs } = rebase(edit.ops, other);
    edit.ops = own;
    return theirs;
  }, op);

/**
 * Keeps the local operations that the server has not acknowledged, and moves the server's past them. One message is
 * under way at a time; what is edited meanwhile waits in the buffer.
 */
export class OtClient {
  /** How many of the server's operations the document holds. */
  private revision: number;
  /** The message under way. */
  outstanding: Edit | undefined;
  readonly buffer: Edit[] = [];
  private readonly sendOperation: (revision: number, edit: Edit) => void;

  constructor(revision: number, sendOperation: (revision: number, edit: Edit) => void) {
    this.revision = revision;
    this.sendOperation = sendOperation;
  }

  /** What the server may not have yet, oldest first. */
  get pending(): Edit[] {
    return this.outstanding ? [this.outstanding, ...this.buffer] : this.buffer;
  }

  /** The lock that the message under way asks for. */
  get awaited_lock() {
    return this.outstanding?.lock;
  }

  /** Sends nothing before the next `serverAck`. */
  pause() {
    this.outstanding = { ops: [] };
  }

  /** The lists of one command travel together: a lost connection must not leave half of it with the others. */
  applyClient(edit: Edit) {
    this.buffer.push(edit);
    queueMicrotask(() => this.send_next());
  }

  /** Counts an operation of the server, and gives it as it applies to the local document. */
  applyServer(op: JSONOp): JSONOp {
    this.revision += 1;
    return this.transform(op);
  }

  transform(op: JSONOp): JSONOp {
    return move_past(this.pending, op);
  }

  /** The server has left these out of the message under way. Gives the path of the scripts. */
  drop_locked_ops() {
    const sent = this.outstanding;
    if (!sent) return undefined;
    const locked = sent.ops.find((op) => workspace_of(op) === sent.lock);
    sent.ops = sent.ops.filter((op) => workspace_of(op) !== sent.lock);
    return locked?.slice(0, 4);
  }

  /** `before_next` runs while the buffer is still unsent. */
  serverAck(length: number, before_next = () => {}) {
    this.revision += length;
    this.pause();
    before_next();
    this.outstanding = undefined;
    this.send_next();
  }

  /** Joins the buffered edits up to one that needs a second lock: an answer brings the scripts of one workspace. */
  private send_next() {
    if (this.outstanding) return;
    const waiting = this.buffer.splice(0).filter(({ ops }) => ops.length > 0);
    if (waiting.length === 0) return;
    const lock = waiting.find((edit) => edit.lock)?.lock;
    const end = waiting.findIndex((edit) => edit.lock && edit.lock !== lock);
    if (end >= 0) this.buffer.push(...waiting.splice(end));
    this.outstanding = { ops: waiting.flatMap(({ ops }) => ops), lock };
    this.sendOperation(this.revision, this.outstanding);
  }
}
