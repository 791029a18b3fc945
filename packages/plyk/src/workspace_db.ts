import type { Block } from './block.ts';
import type { Workspace } from './workspace.ts';

/** Finds blocks of the main workspace. */
export class WorkspaceDb {
  private readonly get_workspace: () => Workspace | undefined;

  constructor(get_workspace: () => Workspace | undefined) {
    this.get_workspace = get_workspace;
  }

  get_block_by_id(id: string): Block | null {
    return this.get_workspace()?.get_block_by_id(id) ?? null;
  }
}
