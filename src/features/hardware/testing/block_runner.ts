import type { FunctionTable } from '#runtime/functions/function_parts.ts';
import type { BlockArguments, ErrorAnnotation } from '#vorn';

/** Runs a block: gives its value, or the record that the user's error message is made from. */
export const block_runner =
  (functions: FunctionTable) =>
  async (type: string, args: BlockArguments = {}) => {
    try {
      return await (functions[type] as (args: BlockArguments) => unknown)(args);
    } catch (error) {
      return (error as { extra: Partial<ErrorAnnotation> }).extra.client_annotation;
    }
  };
