/** Names that stored scripts hold of procedure blocks. */
export const PROCEDURE_BLOCK_TYPES = {
  DEF: 'procedures_2_defnoreturn',
  CALL_RETURN: 'procedures_2_callreturn',
  CALL_NORETURN: 'procedures_2_callnoreturn',
} as const;

export const CALL_TYPES: string[] = [PROCEDURE_BLOCK_TYPES.CALL_NORETURN, PROCEDURE_BLOCK_TYPES.CALL_RETURN];

export const PROCEDURE_BLOCK_FIELD_NAMES = { PROCEDURE_NAME: 'NAME' } as const;

/** Followed by the argument's index. */
export const PROCEDURE_BLOCK_INPUT_NAMES = { ARG_PREFIX: 'ARG' } as const;

export const RETURN_TYPE = 'procedures_2_return_value';

/** Sockets of a definition that hold its parameters, followed by the index. */
export const PARAMETER_INPUT = 'PARAMS';

/** What the mutation of a call holds for each parameter. */
export const PARAMETER_TAG = 'procedures_2_parameter_shadow';

/** Nobody writes so many, but each call has a place for each. */
export const MOST_PARAMETERS = 100;
