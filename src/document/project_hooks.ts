import { create_registry } from '#app/registry.ts';
import { open_document } from './open_document.ts';
import type { ProjectDocument } from './project_document.ts';

type ProjectHooks = {
  /** The program has stopped, and the open project is about to be replaced; `keeps_drafts`: not by the user, who goes on drawing. */
  close?(keeps_drafts: boolean): void;
  /** Takes over the feature's share of a project. The load waits for it; a feature that starts late gets it at once. */
  open?(tpx: ProjectDocument): unknown;
};

/** By feature, run in the order of installation. */
export const project_hooks = create_registry<ProjectHooks>('project hook');

/** The features that have taken over the open project; nothing between two projects. */
let up_to_date: Set<string> | undefined;

export const has_taken_over = (feature: string) => up_to_date?.has(feature) ?? false;

/** A feature that fails costs neither the project nor its own share, which the document keeps. */
async function take_over(feature: string, tpx: ProjectDocument, done: Set<string>) {
  try {
    const work = project_hooks.get(feature).open?.(tpx);
    if (work instanceof Promise) await work;
    done.add(feature);
  } catch (error) {
    console.error(`The feature "${feature}" could not open the project`, error);
  }
}

export function run_close_hooks(keeps_drafts = false) {
  up_to_date = undefined;
  for (const hooks of project_hooks.entries.values()) hooks.close?.(keeps_drafts);
}

export function run_open_hooks(tpx: ProjectDocument) {
  const done = new Set<string>();
  up_to_date = done;
  return Promise.all([...project_hooks.entries.keys()].map((feature) => take_over(feature, tpx, done)));
}

project_hooks.each((feature) => {
  if (up_to_date) void take_over(feature, open_document(), up_to_date);
});
