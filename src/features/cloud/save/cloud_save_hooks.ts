import { create_registry } from '#app/registry.ts';

type CloudSaveHooks = {
  /** Before anything else: throws a `SaveFailure` while the feature cannot be saved. */
  check?(): void;
  /** The work is stored and has this id. A rejection fails the save. */
  saved?(work_id: string): Promise<void>;
  /** The open work has been deleted, and goes on as a new project. */
  deleted?(): void;
};

/** What other features add to a cloud save, by feature. */
export const cloud_save_hooks = create_registry<CloudSaveHooks>('cloud save hook');
