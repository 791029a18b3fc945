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

/** Category -> name -> number. The editor finds its messages by these numbers. */
const CATALOGUE = {
  'VORN.SYSTEM': {
    unknown_system_error: 0,
    missing_domain_function: 1,
    undefined_or_null_block: 5,
    action_received_without_spec: 8,
    state_query_received_without_spec: 9,
    state_query_for_non_stateful_action: 10,
    unknown_error_in_domain_function_call: 11,
    feature_not_available_in_debug_mode: 13,
    stack_overflow: 16,
  },
  'VORN.USER': {
    procedure_no_such_parameter: 1,
    procedure_parameter_outside: 2,
    procedure_return_outside: 3,
    procedure_return_empty: 4,
    unknown_run_block_error: 6,
    block_bad_math_expression: 7,
    break_with_bad_parent: 8,
    tell_with_unknown_entity: 11,
    entity_variable_operation_out_of_scope: 12,
    clone_unknown_entity: 13,
    proc_parameter_without_value: 14,
    call_undefined_procedure: 15,
    procedure_not_return_all_branches: 16,
    procedure_used_return_undefined: 17,
  },
  'VORN.CLIENT': { domain_function_error: 0 },
  'VORN.COMPILER.SYSTEM': {
    procedure_name_not_string: 1,
    procedure_call_name_not_string: 2,
    unknown_compiler_error: 3,
    constructed_bad_code: 5,
  },
  'VORN.COMPILER.USER': {
    tried_to_break_outside_of_loop: 0,
    procedure_parameter_outside: 1,
    procedure_return_empty: 2,
    error_constructing_value_from_atomic_block: 3,
    procedure_no_such_parameter: 4,
    procedure_return_outside: 5,
    disabled_param: 8,
  },
} as const satisfies Record<string, Record<string, number>>;

type Catalogue = typeof CATALOGUE;
export type FaultCode = {
  [Category in keyof Catalogue]: readonly [Category, keyof Catalogue[Category]];
}[keyof Catalogue];

type ExtraAnnotation = Omit<ErrorAnnotation, 'block_id' | 'entity_id' | 'block_type'>;

/** A catalogued error on its way to whoever knows the block it happened at. */
export class VornFault extends Error {
  readonly code: FaultCode;
  readonly extra: ExtraAnnotation;

  constructor(code: FaultCode, extra: ExtraAnnotation = {}) {
    super(code[1].replaceAll('_', ' '));
    this.name = code[0];
    this.code = code;
    this.extra = extra;
  }

  at(entity_id: string, block?: { id: string; type: string }): VornError {
    const [category, name] = this.code;
    return {
      category: { unique_code: category },
      error: { unique_number: (CATALOGUE[category] as Record<string, number>)[name] ?? 0, description: this.message },
      annotation: { block_id: block?.id ?? '', entity_id, block_type: block?.type ?? '', ...this.extra },
    };
  }
}

/** The error a domain function throws, or rejects with, to show its user the message of that id. */
export function create_domain_function_error({
  namespace: _,
  ...client_annotation
}: { namespace: '' } & ClientAnnotation): Error {
  return new VornFault(['VORN.CLIENT', 'domain_function_error'], { client_annotation });
}
