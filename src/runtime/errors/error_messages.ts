import { project_procedures } from '#blocks/engine/procedures/project_procedures.ts';
import type { ErrorAnnotation, VornError } from '#vorn';

/** A text of the language packs with the values of its placeholders. */
type ErrorMessage = { id: string; values?: Record<string, string | number> };
type MessageOf = (annotation?: Partial<ErrorAnnotation>) => ErrorMessage;

const UNKNOWN_FAILURE: ErrorMessage = { id: 'system_errors/unknown_error_in_domain_function_call' };

const message =
  (id: string): MessageOf =>
  () => ({ id });

const all_of = (section: string, names: Record<number, string>) =>
  Object.fromEntries(Object.entries(names).map(([number, name]) => [number, message(`${section}/${name}`)]));

/** What a block function says of its own failure. */
const client_message: MessageOf = (annotation) => {
  if (!annotation) return UNKNOWN_FAILURE;
  const { client_annotation, block_type } = annotation;
  const { id = block_type, messages, hardware } = client_annotation ?? {};
  const values = hardware === undefined ? messages : { hardware };
  return { id: `domain_function_error/${id}`, ...(values && { values }) };
};

const bad_list_index: MessageOf = ({ index } = {}) => {
  if (index === undefined) return UNKNOWN_FAILURE;
  return index < 0
    ? { id: 'user_errors/invaild_list_index' }
    : { id: 'user_errors/lists_get_value_bad_index', values: { index: index + 1 } };
};

/** A call asks for the result of a function that is gone, switched off or gives none. */
const disabled_param: MessageOf = ({ block_type, block_id } = {}) => {
  if (block_type !== 'procedures_2_callreturn' || !block_id) return { id: 'user_errors/invalid_param_block' };
  const procedure = project_procedures.get_procedure_by_caller_id(block_id);
  if (!procedure || procedure.disabled) return { id: 'user_errors/procedure_call_without_def' };
  return {
    id: `user_errors/${procedure.return_count === 0 ? 'procedure_call_without_return' : 'invalid_param_block'}`,
  };
};

/** Category of the runtime -> number of the error in it -> what the user reads. */
const runtime_error_catalog: Record<string, Record<number, MessageOf>> = {
  'VORN.SYSTEM': {
    ...all_of('system_errors', {
      0: 'unknown_system_error',
      1: 'missing_domain_function',
      2: 'procedure_missing_call_timestamps',
      3: 'procedure_popped_empty_call_stack',
      4: 'popped_empty_variable_stack',
      5: 'undefined_or_null_block',
      6: 'procedure_can_not_find_yielding_ancestor',
      7: 'unhandled_run_block_result',
      8: 'action_received_without_spec',
      9: 'state_query_received_without_spec',
      10: 'state_query_for_non_stateful_action',
      13: 'feature_not_available_in_debug_mode',
      16: 'stack_overflow',
    }),
    11: client_message,
  },
  'TAVLON.SYSTEM': { 0: message('system_errors/use_ai_blocks_in_background') },
  'VORN.USER': {
    ...all_of('user_errors', {
      0: 'unknown_user_error',
      1: 'procedure_no_such_parameter',
      2: 'procedure_parameter_outside',
      3: 'procedure_return_outside',
      4: 'procedure_return_empty',
      5: 'error_constructing_value_from_atomic_block',
      6: 'unknown_run_block_error',
      7: 'block_bad_math_expression',
      8: 'break_with_bad_parent',
      9: 'undefined_code_path_argument',
      11: 'tell_with_unknown_entity',
      14: 'proc_parameter_without_value',
      15: 'call_undefined_procedure',
      16: 'procedure_not_return_all_branches',
      17: 'procedure_used_return_undefined',
    }),
    10: bad_list_index,
    12: ({ entity_variable_spec } = {}) => ({
      id: `user_errors/entity_${entity_variable_spec?.type === 'list' ? 'list' : 'variable'}_operation_out_of_scope`,
    }),
    13: message('domain_function_error/mirror'),
  },
  'VORN.CLIENT': { 0: client_message },
  'VORN.CONFIGURATION': { 0: message('configuration_errors/event_buffer_no_custom_reducer') },
  'VORN.COMPILER.SYSTEM': all_of('compiler_system_errors', {
    0: 'unknown_procedure_block_type',
    1: 'procedure_name_not_string',
    2: 'procedure_call_name_not_string',
    3: 'unknown_compiler_error',
    4: 'unknown_expression',
    5: 'constructed_bad_javascript',
    6: 'popped_empty_yield_reset_stack',
    7: 'popped_empty_yield_group_stack',
    8: 'could_not_find_root_block',
    9: 'could_not_find_procedure_parameter_name',
  }),
  'VORN.COMPILER.USER': {
    ...all_of('user_errors', {
      0: 'break_with_bad_parent',
      1: 'procedure_parameter_outside',
      2: 'procedure_return_empty',
      3: 'error_constructing_value_from_atomic_block',
      4: 'procedure_no_such_parameter',
      5: 'procedure_return_outside',
    }),
    8: disabled_param,
  },
};

/** What the user reads of an error, in the language whose texts are given. An error without a text has a general one. */
export function get_error_message(
  { category, error, annotation }: VornError,
  texts: Record<string, unknown>,
): ErrorMessage {
  const found = runtime_error_catalog[category.unique_code]?.[error.unique_number]?.(annotation);
  return found && found.id in texts ? found : UNKNOWN_FAILURE;
}
