/** An error of a compile, lint or run, as it is shown at its block. */
export type VornError = {
  category: { unique_code: string };
  error: { unique_number: number; description: string };
  annotation: ErrorAnnotation;
};

export type ErrorAnnotation = {
  block_id: string;
  entity_id: string;
  block_type: string;
  client_annotation?: ClientAnnotation;
  /** Position in a list, counted from 0. */
  index?: number;
  entity_variable_spec?: { type: string };
};

/** What a domain function says about its own failure. */
export type ClientAnnotation = {
  id: string;
  messages?: Record<string, string | number>;
  hardware?: string;
};

export type VornErrorReport = {
  error: VornError;
  /** The chain of procedure calls that leads to the failing block, which comes last. */
  error_stack?: ErrorFrame[];
};

/** `source_entity_id` is the entity in whose scripts the block stands; for a clone, the clone's id. */
export type ErrorFrame = { source_entity_id: string; block_id: string };
