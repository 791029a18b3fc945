import { create_registry } from '#app/registry.ts';
import type { ConverterTable } from './converter_table.ts';

/** By feature: the converters of its blocks, which are loaded when the code panel first opens. */
export const added_converters = create_registry<() => Promise<ConverterTable>>('table of converters');
