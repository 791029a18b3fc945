import type { JSONOpList } from 'ot-json1';
import type { UiConfig } from '#app/config/ui_config_variants.ts';
import { format_op_path, path_of } from '#coll';
import type { DocOpList } from '#document/store/doc_op.ts';

type SyncSwitches = UiConfig['op_sync_optionally'];

/** What belongs to one user's view, with the switch that shares it all the same. */
const view_paths: Record<string, keyof SyncSwitches | undefined> = {
  'extra/current_toolbox': 'current_toolbox',
  'extra/current_drag': 'current_drag',
  'theatre/current_entity': 'current_entity',
  'theatre/current_scene': 'current_scene',
  'theatre/groups/:id/is_fold': 'fold_group',
};

/** Those of a local list that co-editors get. */
export const shared_ops = (ops: DocOpList, switches?: SyncSwitches) =>
  ops.filter((op): op is JSONOpList => {
    const name = op && view_paths[format_op_path(path_of(op))];
    return name ? Boolean(switches?.[name]) : Boolean(op);
  });
