import { create_registry } from '#app/registry.ts';
import type { TableBlock } from './building/block_table.ts';

/** Every block of the editor by its type. An extension adds its table when it starts. */
export const block_definitions = create_registry<TableBlock>('block');
