import type { VornErrorReport } from '#vorn';

const PROCEDURE_NO_SUCH_PARAMETER = 1;
const CALL_UNDEFINED_PROCEDURE = 15;

const CLONE_ID = /_clone_(.*)_random_/;

/**
 * The block at which the user is shown an error: inside a function it is the call that led there, which the user can
 * mend. Nothing when the runtime does not know where it was.
 */
export function failing_place({ error, error_stack = [] }: VornErrorReport, is_debug: boolean) {
  const { unique_number } = error.error;
  const is_own_fault =
    unique_number === CALL_UNDEFINED_PROCEDURE || (unique_number === PROCEDURE_NO_SUCH_PARAMETER && is_debug);
  const frame = (is_own_fault ? undefined : error_stack.at(-2)) ?? error_stack.at(-1);
  if (!frame) return undefined;
  const { source_entity_id, block_id } = frame;
  return { error_entity: CLONE_ID.exec(source_entity_id)?.[1] ?? source_entity_id, block_id };
}
