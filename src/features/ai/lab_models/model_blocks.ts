/** Keeps the blocks in the project's scripts in step with the model that they belong to. */
import { apply_block_ops, get_shown_entity } from '#blocks/engine/workspace/workspace_ot_adapter.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { open_document } from '#document/open_document.ts';
import {
  type BlockDataJson,
  type BlockRecord,
  ChangedBlocks,
  name_inputs,
  ops_of_entries,
  Plyk,
  type Workspace,
  with_entries,
} from '#plyk';
import {
  LAB_BLOCK_TYPES,
  type LabBlockType,
  type ModelNames,
  mutation_xml,
  read_mutation,
} from '../blocks/lab_blocks.ts';
import { get_ai_model_by_id, type LabModel } from './model_registry.ts';

export const names_of = ({ id, record: { model_state } }: LabModel): ModelNames => ({
  id_: id,
  model_name: model_state.model_name,
  feature_name: model_state.features.join(','),
  class_name: model_state.classifications.join(','),
});

type ModelBlock = { record: BlockRecord; type: LabBlockType; names: ModelNames };

function* model_blocks_in(scripts: BlockDataJson): Iterable<Omit<ModelBlock, 'names'> & { names?: ModelNames }> {
  for (const record of Object.values(scripts.blocks)) {
    const type = LAB_BLOCK_TYPES.find((one) => one === record.type);
    if (!type) continue;
    yield { record, type, ...(record.mutation && { names: read_mutation(Plyk.xml.text_to_dom(record.mutation)) }) };
  }
}

function change_blocks_of(model_id: string, change: (blocks: ChangedBlocks, block: ModelBlock) => void) {
  const { scenes, actors } = open_document().theatre;
  for (const { id: entity_id, block_data_json } of Object.values({ ...scenes, ...actors })) {
    if (!block_data_json) continue;
    const blocks = new ChangedBlocks(block_data_json);
    for (const { names, ...block } of model_blocks_in(block_data_json)) {
      if (names?.id_ === model_id) change(blocks, { ...block, names });
    }
    if (blocks.entries.size === 0) continue;
    apply_block_ops(ops_of_entries(blocks.entries, block_data_json), entity_id);
    if (entity_id === get_shown_entity()) workspace_panel.refresh_workspace_from_doc();
  }
}

/** For each of the names before, its index now: a renamed one is in the place that it had, one that is gone at -1. */
const places_now = (before: string[], now: string[]) =>
  before.map((name, index) => {
    const in_its_place = now[index];
    const is_renamed = !now.includes(name) && in_its_place !== undefined && !before.includes(in_its_place);
    return is_renamed ? index : now.indexOf(name);
  });

/** What the child has put into an input stays with its feature, also when that is renamed. */
function follow_features(blocks: ChangedBlocks, id: string, before: string[], now: string[]) {
  const places = places_now(before, now);
  const names = before.map((name, index) => now[places[index] ?? -1] ?? name);
  name_inputs(blocks, id, { prefix: 'LAYER', before: names, now });
}

/** Gives a block the model's names, its features and its classes as they are `now`. */
export function follow_model(blocks: ChangedBlocks, { record, type, names }: ModelBlock, now: ModelNames) {
  const mutation = mutation_xml(type, now);
  if (mutation === mutation_xml(type, names)) return;
  const { id, fields } = record;
  const [before, classes] = [names.class_name.split(','), now.class_name.split(',')];
  const place = places_now(before, classes)[before.indexOf(fields.CLASS ?? '')] ?? -1;
  const chosen = fields.CLASS && { CLASS: classes[place] ?? '?' };
  blocks.change(id, { mutation, fields: { ...fields, MODEL: now.model_name, ...chosen } });
  if (names.feature_name) follow_features(blocks, id, names.feature_name.split(','), now.feature_name.split(','));
}

export const update_model_blocks = (model: LabModel) =>
  change_blocks_of(model.id, (blocks, block) => follow_model(blocks, block, names_of(model)));

/** The scripts stay as they are, and show which of their blocks have lost their model. */
export const disable_model_blocks = (model_id: string) =>
  change_blocks_of(model_id, (blocks, { record }) => blocks.change(record.id, { disabled: true }));

function true_model_blocks(scripts: BlockDataJson) {
  const blocks = new ChangedBlocks(scripts);
  for (const { names, ...block } of model_blocks_in(scripts)) {
    const model = get_ai_model_by_id(names?.id_ ?? '');
    if (names && model) follow_model(blocks, { ...block, names }, names_of(model));
    blocks.change(block.record.id, { disabled: model ? null : true });
  }
  return blocks.entries;
}

/** Blocks that come into the project follow its models. Those of a model that it lacks turn grey. */
export const receive_model_blocks = (scripts: BlockDataJson) => with_entries(scripts, true_model_blocks(scripts));

/** So do those that undo or redo brings back as they were. Each new workspace needs it. */
export function follow_models_on_undo(workspace: Workspace) {
  const { follow } = workspace;
  workspace.follow = (patch) => {
    const changed = follow(patch);
    if (!Plyk.events.is_undoing()) return changed;
    return new Map([...changed, ...true_model_blocks(with_entries(workspace.data, changed))]);
  };
}
