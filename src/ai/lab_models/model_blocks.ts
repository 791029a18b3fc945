/** Keeps the blocks in the project's scripts in step with the model that they belong to. */
import { ScriptEdit } from '#blocks/engine/procedures/script_edit.ts';
import { apply_block_ops, get_shown_entity } from '#blocks/engine/workspace/workspace_ot_adapter.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { open_document } from '#document/open_document.ts';
import { type BlockRecord, Plyk } from '#plyk';
import {
  LAB_BLOCK_TYPES,
  type LabBlockType,
  type ModelNames,
  mutation_xml,
  read_mutation,
} from '../blocks/lab_blocks.ts';
import type { LabModel } from './model_registry.ts';

export const names_of = ({ id, record: { model_state } }: LabModel): ModelNames => ({
  id_: id,
  model_name: model_state.model_name,
  feature_name: model_state.features.join(','),
  class_name: model_state.classifications.join(','),
});

type ModelBlock = { record: BlockRecord; type: LabBlockType; names: ModelNames };
type SetValue = (path: string[], value: unknown) => void;

function change_blocks_of(model_id: string, change: (block: ModelBlock, set: SetValue) => void) {
  const { scenes, actors } = open_document().theatre;
  for (const { id: entity_id, block_data_json } of Object.values({ ...scenes, ...actors })) {
    if (!block_data_json) continue;
    const edit = new ScriptEdit(block_data_json);
    for (const [id, record] of Object.entries(block_data_json.blocks)) {
      const type = LAB_BLOCK_TYPES.find((one) => one === record.type);
      const names = type && record.mutation && read_mutation(Plyk.xml.text_to_dom(record.mutation));
      if (!names || names.id_ !== model_id) continue;
      change({ record, type, names }, (path, value) => edit.set(['blocks', id, ...path], value));
    }
    if (edit.ops.length === 0) continue;
    apply_block_ops(edit.ops, entity_id);
    // Undoing would bring the old names back.
    workspace_panel.reset_workspace_stack(entity_id);
    if (entity_id === get_shown_entity()) workspace_panel.refresh_workspace_from_doc();
  }
}

const split = (joined: string) => joined.split(',');

/** A class that has been renamed is in the place that it had; one that is gone leaves "?". */
function class_now(chosen: string, before: string[], now: string[]) {
  if (now.includes(chosen)) return chosen;
  const in_its_place = now[before.indexOf(chosen)];
  return in_its_place === undefined || before.includes(in_its_place) ? '?' : in_its_place;
}

/** Programs find a model by the name on the block. */
export function rename_model_blocks(model: LabModel) {
  const now = names_of(model);
  change_blocks_of(model.id, ({ record: { fields }, type, names }, set) => {
    // A block keeps its inputs, and what the child has put into them.
    const has_same_inputs = split(names.feature_name).length === split(now.feature_name).length;
    const mutation = mutation_xml(type, has_same_inputs ? now : { ...now, feature_name: names.feature_name });
    if (mutation === mutation_xml(type, names)) return;
    set(['mutation'], mutation);
    set(['fields', 'MODEL'], now.model_name);
    if (fields.CLASS) set(['fields', 'CLASS'], class_now(fields.CLASS, split(names.class_name), split(now.class_name)));
  });
}

/** The scripts stay as they are, and show which of their blocks have lost their model. */
export const disable_model_blocks = (model_id: string) =>
  change_blocks_of(model_id, (_block, set) => set(['disabled'], true));
