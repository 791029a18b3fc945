import type { CompiledBlock, CompiledEntity, CompiledParam, CompiledProcedure } from './compiled_entity.ts';

export function is_block(param: CompiledParam | undefined): param is CompiledBlock {
  return typeof param === 'object';
}

/** `parent_block` is hidden from copies and JSON, which the cycle would break. */
export function set_parent<Block extends CompiledBlock>(block: Block, parent: CompiledBlock | undefined): Block {
  return parent ? Object.defineProperty(block, 'parent_block', { value: parent }) : block;
}

/** A block and those below it. */
export function chain(first: CompiledBlock | undefined): CompiledBlock[] {
  const blocks: CompiledBlock[] = [];
  for (let block = first; block; block = block.next_block) blocks.push(block);
  return blocks;
}

/** The conditions of an if block with what they guard, in order. */
export function branches_of({ params, child_block = {} }: CompiledBlock) {
  const branches: { condition: string; body: CompiledBlock | undefined }[] = [];
  for (let i = 0; params[`IF${i}`] !== undefined || child_block[`DO${i}`]; i++) {
    branches.push({ condition: `IF${i}`, body: child_block[`DO${i}`] });
  }
  return branches;
}

/** Visits every block of a script: the block, its inputs, its bodies, then the blocks below it. */
export function ast_for_each(tree: CompiledBlock, visit: (block: CompiledBlock) => void) {
  // An own stack, since a script may be thousands of blocks long.
  const waiting = [tree];
  for (let block = waiting.pop(); block; block = waiting.pop()) {
    visit(block);
    if (block.next_block) waiting.push(block.next_block);
    waiting.push(...inner_blocks(block).reverse());
  }
}

function inner_blocks(block: CompiledBlock): CompiledBlock[] {
  return [...Object.values(block.params).filter(is_block), ...Object.values(block.child_block ?? {})];
}

function trees_of(entity: CompiledEntity): CompiledBlock[] {
  return [...Object.values(entity.compiled_block_map), ...Object.values(entity.procedures)];
}

export function has_block_of_types(
  entities: CompiledEntity | readonly CompiledEntity[],
  types: readonly string[],
): boolean {
  const wanted = new Set(types);
  let is_found = false;
  for (const tree of [entities].flat().flatMap((entity) => trees_of(entity as CompiledEntity))) {
    ast_for_each(tree, (block) => {
      is_found ||= wanted.has(block.type);
    });
  }
  return is_found;
}

/** A copy that is fit for JSON. */
export function ce_without_cyclical_references(entity: CompiledEntity): CompiledEntity {
  return {
    ...entity,
    compiled_block_map: map_values(entity.compiled_block_map, copy_script),
    procedures: map_values(entity.procedures, (procedure) => copy_script(procedure) as CompiledProcedure),
    running_group_id: { ...entity.running_group_id },
  };
}

function copy_script(tree: CompiledBlock): CompiledBlock {
  const first = copy_block(tree);
  for (let last = first; last.next_block; last = last.next_block) last.next_block = copy_block(last.next_block);
  return first;
}

/** The copy keeps the original's next block, which the caller replaces in turn. */
function copy_block(block: CompiledBlock): CompiledBlock {
  const copy = {
    ...block,
    params: map_values(block.params, (param) => (is_block(param) ? copy_script(param) : param)),
  };
  if (block.child_block) copy.child_block = map_values(block.child_block, copy_script);
  return copy;
}

function map_values<From, To>(record: Record<string, From>, change: (value: From) => To): Record<string, To> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]));
}
