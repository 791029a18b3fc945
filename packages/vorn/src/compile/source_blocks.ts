/** What the compiler reads of an entity's stored scripts; every other member of a record is ignored. */
export type SourceBlocks = {
  blocks: Record<string, SourceBlock>;
  /** Parent block id -> child block id -> how the child hangs on it. */
  connections: Record<string, Record<string, SourceConnection>>;
  comments?: Record<string, unknown>;
};

export type SourceBlock = {
  id: string;
  type: string;
  fields: Record<string, string>;
  disabled: boolean | null;
  is_shadow: boolean;
  is_output: boolean | null;
  /** XML text, or the empty text. */
  mutation: string;
  /** Input name -> XML text of the shadow that stands in the input while no block does. */
  shadows: Record<string, string>;
};

export type SourceConnection =
  { type: 'next' } | { type: 'input'; input_type: 'statement' | 'value'; input_name: string };

export type CompileInput = { id: string; blocksJSON: SourceBlocks };
