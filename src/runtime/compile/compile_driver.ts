/** Compiles the scripts of the whole project, or some of them, and keeps the last result. */

import { app_store } from '#app/store/app_store.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import type { BlockDataJson } from '#plyk';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import type { BlockIdSet, CompiledBlock, CompiledEntity } from '#vorn';
import { get_vorn } from '../vorn_instance.ts';
import { check_block_connections } from './check_connections.ts';
import { order_blocks } from './order_blocks.ts';
import { repair_scripts } from './repair_scripts.ts';

const NO_SCRIPTS: BlockDataJson = { blocks: {}, connections: {}, comments: {} };

/** These run whatever scene is showing. */
const HATS_OF_ALL_SCENES = ['start_on_click', 'start_as_a_mirror'];

let last_result: CompiledEntity[] = [];

export function clear_last_compile_result() {
  last_result = [];
}

/** Whether the scripts of the last compile use one of these blocks. */
export function uses_blocks(types: string[]): boolean {
  return get_vorn().get_util().block.has_block_of_types(last_result, types);
}

/**
 * Gives nothing when no project is open, or when scripts had to be repaired first: the user is told to try again.
 * Throws when the compiler fails.
 */
export function compile_all_workspaces(flag = true, only_block_ids?: BlockIdSet): CompiledEntity[] | undefined {
  const doc = project_doc_adapter.getDoc();
  if (!doc) return undefined;
  workspace_panel.save_blocks();
  const compiler = get_vorn().get_compiler();
  if (!('compile' in compiler)) throw new Error(compiler.message);
  const { scenes, actors } = doc.theatre;
  const entities = { ...scenes, ...actors };
  const scene_of = new Map(
    Object.keys(scenes).flatMap((scene) => [scene, ...get_scene_actor_ids(scene)].map((id) => [id, scene])),
  );
  for (const [id, { block_data_json: scripts = NO_SCRIPTS }] of Object.entries(entities)) {
    const broken = check_block_connections(scripts);
    if (broken.length === 0) continue;
    console.error(id, broken);
    repair_scripts(id, scripts, broken);
    show_error_toast('compiler/block_error');
    app_store.dispatch(action_select_entity({ current_entity: id, current_scene: scene_of.get(id) }));
    return undefined;
  }
  const input = Object.entries(entities).map(([id, { block_data_json: scripts = NO_SCRIPTS }]) => ({
    id,
    blocksJSON: { ...scripts, blocks: order_blocks(scripts.blocks), comments: {} },
  }));
  const compiled = compiler.compile(input, only_block_ids, flag);
  if (!('result' in compiled)) {
    const { annotation, stack, error } = compiled.error;
    console.error(annotation, stack);
    throw new Error(`${compiled.message}: ${error.description}`);
  }
  for (const entity of compiled.result) {
    mark_bumps(entity);
    set_running_groups(entity, scene_of.get(entity.id) ?? app_store.get_state().theatre_state.current_scene);
  }
  last_result = compiled.result;
  return last_result;
}

/** Each question for a touch is known by its block. Inside a warp, where actors move within a frame, it only feels what is so now. */
function mark_bumps({ compiled_block_map, procedures }: CompiledEntity) {
  const { ast_for_each } = get_vorn().get_util().block;
  for (const tree of [...Object.values(compiled_block_map), ...Object.values(procedures)]) {
    ast_for_each(tree, (block) => {
      if (waits_for_condition(block)) mark_bumps_after(block.next_block, find_bumps(block));
      if (block.type !== 'bump') return;
      block.params.block_id = block.id;
      if (is_in_warp(block)) block.params.warp = true;
    });
  }
}

const waits_for_condition = ({ type }: CompiledBlock) => type === 'wait_until' || type === 'repeat_forever_until';

/** The questions for a touch in a block's inputs. */
function find_bumps({ params }: CompiledBlock): CompiledBlock[] {
  const inputs = Object.values(params).filter((param) => typeof param === 'object');
  return inputs.flatMap((input) => (input.type === 'bump' ? input : find_bumps(input)));
}

/** "If touching" after "repeat until touching" knows the question that has ended the loop. In a further loop it is a new one. */
function mark_bumps_after(first: CompiledBlock | undefined, awaited: CompiledBlock[]) {
  for (let block = first; block && !waits_for_condition(block); block = block.next_block) {
    for (const { params } of find_bumps(block)) {
      const same = awaited.find((bump) => ['sprite1', 'sprite2'].every((name) => bump.params[name] === params[name]));
      if (same) params.awaited_id = same.id;
    }
    if (!block.type.startsWith('controls_if')) continue;
    for (const body of Object.values(block.child_block ?? {})) mark_bumps_after(body, awaited);
  }
}

function is_in_warp({ parent_block }: CompiledBlock): boolean {
  return parent_block !== undefined && (parent_block.type === 'warp' || is_in_warp(parent_block));
}

function set_running_groups(entity: CompiledEntity, scene_id: string) {
  const scripts = Object.entries(entity.compiled_block_map).filter(([, top]) => !HATS_OF_ALL_SCENES.includes(top.type));
  entity.running_group_id = Object.fromEntries(scripts.map(([id]) => [id, scene_id]));
}

/** Scene by scene in their order, each followed by its actors from the bottom up. */
export function order_compile_result_by_scene(result: readonly CompiledEntity[] = []): CompiledEntity[] {
  const by_id = new Map(result.map((entity) => [entity.id, entity]));
  const scenes_order = project_doc_adapter.getDoc()?.theatre.scenes_order ?? [];
  return scenes_order
    .flatMap((scene_id) => [scene_id, ...get_scene_actor_ids(scene_id).toReversed()])
    .flatMap((id) => by_id.get(id) ?? []);
}
