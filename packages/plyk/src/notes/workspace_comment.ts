import type { Workspace } from '../model/workspace.ts';
import type { CommentRecord } from '../stored/block_data.ts';
import { new_comment_record } from './comment_record.ts';

/** A note on the workspace. The drawn one extends this, as the drawn block extends `Block`. */
export class WorkspaceComment {
  readonly element_type = 'comment';
  readonly workspace: Workspace;
  readonly id: string;
  disposed = false;
  private record: CommentRecord;

  constructor(workspace: Workspace, id: string) {
    this.workspace = workspace;
    this.id = id;
    this.record = new_comment_record(id);
  }

  get_record(): CommentRecord {
    return this.record;
  }

  /** The one way to change a comment: `update({ text })`. Whoever still knows one that is gone changes nothing. */
  update(changes: Partial<Omit<CommentRecord, 'id' | 'element_type'>>) {
    if (!this.disposed) this.restore({ ...this.record, ...changes });
  }

  /** Brings the comment into a stored state. What that does not say is as in a new one. */
  restore(record: CommentRecord) {
    this.workspace.change(() => {
      this.record = { ...new_comment_record(this.id), ...record };
      this.workspace.touch(this);
      this.redraw();
    });
  }

  /** A drawn comment notes that it must be drawn again. */
  redraw() {}

  dispose() {
    if (!this.disposed) {
      this.workspace.change(() => {
        this.disposed = true;
        this.workspace.forget_comment(this);
      });
    }
  }
}
