import { create_registry } from '#app/registry.ts';
import type { FunctionParts, FunctionTable } from './function_parts.ts';

/** The block functions that features add, by feature. */
export const function_groups = create_registry<(parts: FunctionParts) => FunctionTable>('group of block functions');
