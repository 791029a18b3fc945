import { map_scripts, scripts_in } from '#coll';
import { settled_scripts } from '#plyk/settled_scripts';
import type { SharedProject } from './document_shape.ts';

/**
 * Two people may change one script at the same moment, in a way that no script can be. Editors settle only the one that
 * they show, while a run and a save need them all.
 */
export function settle_scripts(before: SharedProject, now: SharedProject): SharedProject {
  const known = new Set(scripts_in(before));
  return map_scripts(now, (scripts) => (known.has(scripts) ? scripts : settled_scripts(scripts)));
}
