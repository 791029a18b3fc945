import type { JSONOpList } from 'ot-json1';
import type { BlockDataJson } from '#plyk';
import { settling_ops } from '#plyk/settling_ops';
import type { SharedProject } from './document_shape.ts';

/**
 * Two people may change one script at the same moment, in a way that no script can be. Editors settle only the one that
 * they show, while a run and a save need them all: gives the operations that do it for the rest.
 */
export function settle_scripts(before: SharedProject, now: SharedProject): JSONOpList[] {
  return (['scenes', 'actors'] as const).flatMap((kind) => {
    const known = before.theatre[kind];
    return Object.entries(now.theatre[kind])
      .filter(([id, { block_data_json }]) => known[id]?.block_data_json !== block_data_json)
      .flatMap(([id, { block_data_json }]) =>
        settling_ops(block_data_json as BlockDataJson).map((op) => ['theatre', kind, id, 'block_data_json', ...op]),
      );
  });
}
