/** What the editor and the collaboration service must do alike: the wire protocol and the rules for operations. */
export { map_scripts, scripts_in } from './all_scripts.ts';
export { apply_ops } from './apply_ops.ts';
export { changes_between, changes_by_key, is_map, is_record_list, is_same, value_at } from './changes_between.ts';
export * from './complete_record.ts';
export { consistent_theatre, dress } from './consistent_theatre.ts';
export { add_in_order, is_id_list, list_changes, merge_lists } from './list_changes.ts';
export { merge_items } from './merge_items.ts';
export {
  add_the_same,
  deletes_work,
  format_op_path,
  is_lasting,
  is_safe_op,
  path_of,
  presence_of,
  workspace_of,
} from './op_paths.ts';
export * from './protocol.ts';
export { rebase } from './rebase.ts';
export * as record_defaults from './record_defaults.ts';
export { update_values } from './update_values.ts';
