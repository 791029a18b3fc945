/** Fields of blocks that name things of the project: they hold the id and show the name. */
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { open_document } from '#document/open_document.ts';
import {
  GONE,
  get_entity_reference_fields_of,
  type ReferenceKind,
} from '#document/references/entity_reference_fields.ts';
import { ChangedBlocks, ops_of_entries, Plyk } from '#plyk';
import { sync_undo_redo_state } from '../workspace/undo_redo.ts';
import { get_workspace_data } from '../workspace/workspace_data.ts';
import { apply_block_ops, get_shown_entity, get_stored_scripts } from '../workspace/workspace_ot_adapter.ts';
import { type Replacement, replace_in_history, replace_in_shadow, with_replacement } from './replace_reference.ts';

/** The blocks on the screen that may name a thing of this kind, those of the flyout included. */
function shown_blocks(kind: ReferenceKind) {
  const fields_of = get_entity_reference_fields_of(kind);
  const workspace = Plyk.mainWorkspace;
  const blocks = [
    ...(workspace?.get_all_blocks() ?? []),
    ...(workspace?.toolbox?.flyout.workspace.get_all_blocks() ?? []),
  ];
  return blocks.flatMap((block) => (fields_of[block.type] ? [{ block, fields: fields_of[block.type] ?? [] }] : []));
}

/** The names are read again from the project. */
export function refresh_reference_labels(kind: ReferenceKind) {
  for (const { block } of shown_blocks(kind)) block.redraw();
}

/** Something has another name. With an entity, only that one's scripts can name it. */
export function rename_references(kind: ReferenceKind, entity_id?: string) {
  if (entity_id && entity_id !== get_shown_entity()) return;
  refresh_reference_labels(kind);
  refresh_toolbox_selection();
}

/**
 * Makes every field that holds one id hold another, in the scripts of all scenes and actors. It follows from what was
 * done elsewhere, so it is no step of its own to undo.
 */
export function replace_field_values(old_value: string, new_value: string, kind: ReferenceKind) {
  const replacement = { old_value, new_value, kind };
  const { scenes, actors } = open_document().theatre;
  for (const entity_id of Object.keys({ ...scenes, ...actors })) {
    const scripts = get_stored_scripts(entity_id);
    if (!scripts) continue;
    const blocks = new ChangedBlocks(scripts);
    for (const [id, record] of Object.entries(scripts.blocks)) {
      const replaced = with_replacement(record, replacement);
      if (replaced !== record) blocks.change(id, replaced);
    }
    apply_block_ops(ops_of_entries(blocks.entries, scripts), entity_id);
  }
  for (const { undo_stack, redo_stack } of get_workspace_data().values()) {
    replace_in_history(undo_stack, replacement);
    replace_in_history(redo_stack, replacement);
  }
  sync_undo_redo_state();
  Plyk.events.without(() => replace_in_shown_blocks(replacement));
}

function replace_in_shown_blocks(replacement: Replacement) {
  const { old_value, new_value, kind } = replacement;
  for (const { block, fields } of shown_blocks(kind)) {
    for (const name of fields) {
      if (block.get_field_value(name) === old_value) block.set_field_value(name, new_value);
    }
  }
  for (const { connection } of Plyk.mainWorkspace?.get_all_blocks().flatMap(({ inputList }) => inputList) ?? []) {
    const shadow = connection?.get_shadow_text() ?? '';
    const changed = replace_in_shadow(shadow, replacement);
    if (changed !== shadow) connection?.set_shadow_dom(Plyk.xml.text_to_dom(changed));
  }
}

/** Something is gone: the fields that named it say so. */
export function clear_references(id: string, kind: ReferenceKind) {
  replace_field_values(id, GONE, kind);
  refresh_toolbox_selection();
}
