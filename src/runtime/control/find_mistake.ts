import type { CompiledEntity, Vorn, VornError } from '#vorn';

const NOT_RETURN_ALL_BRANCHES = 16;

/**
 * The first mistake of the scripts that keeps them from running. A function that gives a result on some of its ways
 * only is one as long as somebody asks for its result.
 */
export function find_mistake(vorn: Vorn, entities: readonly CompiledEntity[]): VornError | undefined {
  const { ast_for_each, is } = vorn.get_util().block;
  const asked = new Set<unknown>();
  const definitions = entities.flatMap(({ procedures }) => Object.values(procedures));
  for (const tree of [...entities.flatMap((entity) => Object.values(entity.compiled_block_map)), ...definitions]) {
    ast_for_each(tree, (block) => {
      if (is.procedures_callreturn(block)) asked.add(block.params.NAME);
    });
  }
  const is_asked = (id: string) => definitions.some((block) => block.id === id && asked.has(block.params.NAME));
  return vorn
    .lint(entities, [])
    .errors.find(
      ({ error, annotation }) => error.unique_number !== NOT_RETURN_ALL_BRANCHES || is_asked(annotation.block_id),
    );
}
