import type { Field } from './fields/field.ts';

/** What holds for the whole page for now. */
export const runtime_data: {
  /** The field whose editor is open. */
  editing: Field | undefined;
  /** Code of the texts' language; fonts draw some characters by it. */
  language: string;
} = { editing: undefined, language: 'zh' };
