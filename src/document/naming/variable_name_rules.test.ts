import { beforeEach, expect, test } from 'vitest';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import type { CloudVariableRecord, VariableRecord } from '../project_document.ts';
import { MASCOT, open_project, SCENE } from '../testing/open_project.ts';
import { list_file_text, variable_name_validator } from './variable_name_rules.ts';

beforeEach(() => {
  open_project();
  for (const [name, current_entity] of [['score'], ['speed', MASCOT]]) {
    const variable = { id: name, name, is_global: !current_entity, current_entity } as VariableRecord;
    project_doc_ops.variable.add_variable(variable);
  }
  project_doc_ops.cloud_variable.add_cloud_variable({ id: 'record', name: 'record' } as CloudVariableRecord);
});

test.each([
  ['1a', true, 'first_letter_invalid'],
  ['_a', true, 'first_letter_invalid'],
  ['a b', true, 'name_invalid'],
  ['', true, 'name_invalid'],
  ['a'.repeat(21), true, 'length_invalid'],
  ['得分1', true, ''],
  ['score', false, 'variable_exist'],
  ['record', false, 'variable_exist'],
  ['speed', false, ''],
  ['speed', true, 'variable_exist'],
])('the scene may name a new variable "%s" (for all: %s): "%s"', (name, is_global, error) => {
  expect(variable_name_validator(name, true, is_global, SCENE)).toBe(error);
});

test('the file of a list has one value a line', () => {
  expect(list_file_text([1, [2, 'a'], 'two\nlines'])).toBe('\uFEFF1\n[2,a]\ntwo lines');
});
