/** The scripts of one scene or actor, ready to be loaded. Plain data: it is edited, stored and published. */
export type CompiledEntity = {
  id: string;
  /** Top block id -> script, in the order in which the scripts run within a frame. */
  compiled_block_map: Record<string, CompiledBlock>;
  /** Definition block id -> procedure. */
  procedures: Record<string, CompiledProcedure>;
  /** Top block id -> scene in which the script runs; a script without an entry runs in every scene. */
  running_group_id: Record<string, string>;
};

export type CompiledBlock = {
  id: string;
  type: string;
  /** Fields and value inputs by name. An input that holds nothing has no entry. */
  params: Record<string, CompiledParam>;
  /** Statement inputs by name. */
  child_block?: Record<string, CompiledBlock>;
  next_block?: CompiledBlock;
  /** Only on a top block: whether it reports a value. */
  is_output?: boolean;
  /** Only on a block in a value input: it is switched off, so its parent has nothing to work with. */
  disabled?: true;
  /** The block around this one, not the one above it. Not enumerable, so that the tree stays free of cycles. */
  readonly parent_block?: CompiledBlock;
};

export type CompiledParam = CompiledBlock | string | number | boolean;

export type CompiledProcedure = CompiledBlock & {
  param_names: string[];
  /** What the parameters hold when the definition itself is run, by a click on it. */
  param_defaults?: (string | number)[];
};
