import { expect, test, vi } from 'vitest';
import { project_procedures } from '#blocks/engine/procedures/project_procedures.ts';
import texts from '#locales/en_US/runtime_error.json' with { type: 'json' };
import type { ErrorAnnotation } from '#vorn';
import { get_error_message } from './error_messages.ts';

const at = { block_id: 'b', entity_id: 'e', block_type: 'procedures_2_callreturn' };
const procedure = (return_count: number, disabled = false) =>
  ({ name: 'f', def_id: 'd', param_names: [], return_count, disabled }) as const;

test.each<[string, number, Partial<ErrorAnnotation>, string, object?]>([
  ['VORN.USER', 10, { index: 4 }, 'user_errors/lists_get_value_bad_index', { index: 5 }],
  ['VORN.USER', 10, { index: -1 }, 'user_errors/invaild_list_index'],
  ['VORN.USER', 12, { entity_variable_spec: { type: 'list' } }, 'user_errors/entity_list_operation_out_of_scope'],
  [
    'VORN.CLIENT',
    0,
    { client_annotation: { id: 'mirror', messages: { n: 3 } } },
    'domain_function_error/mirror',
    { n: 3 },
  ],
  ['VORN.SYSTEM', 11, { block_type: 'text_split' }, 'domain_function_error/text_split'],
  ['VORN.SYSTEM', 11, { block_type: 'self_rotate' }, 'system_errors/unknown_error_in_domain_function_call'],
  ['VORN.SYSTEM', 12, {}, 'system_errors/unknown_error_in_domain_function_call'],
  ['ELSEWHERE', 1, {}, 'system_errors/unknown_error_in_domain_function_call'],
])('the error %s %i with %j reads %s', (unique_code, unique_number, annotation, id, values) => {
  const error = {
    category: { unique_code },
    error: { unique_number, description: '' },
    annotation: { ...at, ...annotation },
  };
  expect(get_error_message(error, texts)).toEqual({ id, ...(values && { values }) });
});

test.each([
  ['that is gone', undefined, 'procedure_call_without_def'],
  ['that is switched off', procedure(1, true), 'procedure_call_without_def'],
  ['that gives nothing', procedure(0), 'procedure_call_without_return'],
  ['that gives something', procedure(1), 'invalid_param_block'],
])('a call asks for the result of a function %s', (_, called, name) => {
  vi.spyOn(project_procedures, 'get_procedure_by_caller_id').mockReturnValue(called as never);
  const category = { unique_code: 'VORN.COMPILER.USER' };
  const error = { category, error: { unique_number: 8, description: '' }, annotation: at };
  expect(get_error_message(error, texts).id).toBe(`user_errors/${name}`);
});
