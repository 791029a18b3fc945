import type { Point } from '#document/project_document.ts';
import { forget_steps, type UndoStep } from '#plyk';

export type WorkspaceScope = 'scene' | 'sprite';

/** What the editor remembers of the scripts of one scene or actor; the scripts themselves are in the document. */
export class WorkspaceData {
  readonly entity_id: string;
  readonly scope: WorkspaceScope;
  /** Where the workspace was scrolled to when the entity was last left; unset when it never was. */
  workspace_offset: Point | undefined;
  /** False while the offset may come from a view of another size, as that of a file does. */
  has_fitting_offset = false;
  /** While the entity is shown, the workspace works with these very lists. */
  undo_stack: UndoStep[] = [];
  redo_stack: UndoStep[] = [];

  constructor(entity_id: string, scope: WorkspaceScope, workspace_offset?: Point) {
    this.entity_id = entity_id;
    this.scope = scope;
    // A new record has zeros, and keeps them in a shared document.
    if (workspace_offset?.x || workspace_offset?.y) this.workspace_offset = workspace_offset;
  }

  get_workspace_offset() {
    return this.workspace_offset;
  }
}

const workspaces = new Map<string, WorkspaceData>();

/** Of every scene and actor of the project, by its id. */
export const get_workspace_data = () => workspaces;

/** Some blocks of an entity were changed from elsewhere. */
export function forget_steps_of(entity_id: string, block_ids: string[]) {
  const data = workspaces.get(entity_id);
  if (data) for (const stack of [data.undo_stack, data.redo_stack]) forget_steps(stack, block_ids);
}
