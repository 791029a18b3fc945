/** The scripts of one scene or actor as they are stored, sent to co-editors and compiled. */
export type BlockDataJson = {
  blocks: Record<string, BlockRecord>;
  /** Parent block id -> child block id -> how the child hangs on it. */
  connections: Record<string, Record<string, BlockConnection>>;
  comments: Record<string, CommentRecord>;
};

export type BlockConnection =
  { type: 'next' } | { type: 'input'; input_type: 'statement' | 'value'; input_name: string };

/** The key order is the order in which records are written. */
export type BlockRecord = {
  type: string;
  id: string;
  is_shadow: boolean;
  collapsed: boolean | null;
  disabled: boolean | null;
  deletable: boolean;
  movable: boolean;
  editable: boolean;
  visible: BlockVisibilityText;
  /** Workspace units for a top block, [0, 0] for a block inside another. */
  location: [number, number];
  /** Input name -> XML text of the shadow that shows while nothing covers it. */
  shadows: Record<string, string>;
  fields: Record<string, string>;
  field_constraints: Record<string, FieldConstraints>;
  field_extra_attr: Record<string, Record<string, unknown>>;
  comment: string | null;
  /** XML text, or the empty text. */
  mutation: string;
  is_output: boolean | null;
  parent_id: string | null;
};

export type BlockVisibilityText = 'visible' | 'translucent' | 'hidden';

/** Stored as texts; older files also hold numbers, and "null" for no bound. */
export type FieldConstraints = {
  min: string | number | null;
  max: string | number | null;
  precision: string | number | null;
  mod: string | number | boolean | null;
};

export type CommentRecord = {
  id: string;
  text: string;
  location: [number, number];
  size: [number, number];
  theme: string;
  expanded: boolean;
  element_type: 'comment';
};
