// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { WorkSourceLabel } from '#document/project_document.ts';
import { get_work_source, set_work_source } from '#document/project_info.ts';
import { open_blank_project } from './open_example.ts';

// The user cancels the question about unsaved changes.
vi.mock('#files/save/after_unsaved_question.ts', () => ({ after_unsaved_question() {} }));
// Replaces the translations with a fixed text, so the test needs no language set up.
vi.mock('#app/i18n/intl.ts', () => ({ get_intl: () => ({ formatMessage: () => 'text' }) }));

// The mocked question never runs its callback, so the load is not dispatched. The remix's label
// and parent must therefore survive, which fails if `open_blank_project` sets the new source too
// early.
test('a remix keeps its parent when the user calls off a new project', () => {
  set_work_source(WorkSourceLabel.RECREATE, '42');
  open_blank_project();
  expect(get_work_source()).toEqual({ work_source_label: WorkSourceLabel.RECREATE, parent_id: '42' });
});
