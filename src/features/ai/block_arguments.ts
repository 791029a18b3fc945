import { is_number } from '#app/utils/numbers.ts';
import { domain_error } from '#runtime/functions/domain_error.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import type { BlockArguments, DomainFunction } from '#vorn';

/** The most items that any of the blocks has. */
const MOST_ITEMS = 5;

/** What stands in the inputs or menus `prefix` 0, 1, …, without those that are empty. */
export function items_of(args: BlockArguments, prefix: string): unknown[] {
  const items: unknown[] = [];
  for (let index = 0; index < MOST_ITEMS; index++) {
    const item = args[prefix + index];
    if (item !== undefined) items.push(item);
  }
  return items;
}

export function numbers_of(args: BlockArguments, prefix: string, error_id: string): number[] {
  const items = items_of(args, prefix);
  if (!items.every(is_number)) throw domain_error(error_id);
  return items;
}

/** The same functions, refusing to run in a scene's scripts. */
export function for_actors_only({ stage }: FunctionParts, table: FunctionTable): FunctionTable {
  const guarded =
    (run: DomainFunction): DomainFunction =>
    (args, interpreter_id, entity_id, context) => {
      if (stage.data.scenes.has(entity_id)) throw domain_error('use_ai_blocks_in_scene');
      return run(args, interpreter_id, entity_id, context);
    };
  return Object.fromEntries(Object.entries(table).map(([type, run]) => [type, guarded(run)]));
}
