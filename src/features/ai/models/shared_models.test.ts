import { expect, test, vi } from 'vitest';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { open_project } from '#document/testing/open_project.ts';
import { en_US } from '#locales/en_US.ts';
import { MlModelManager, ml_model_manager } from './ml_model_manager.ts';
import { shared_models } from './shared_models.ts';

vi.mock('#blocks/toolbox/toolbox_builder.ts');

const FRIENDS = '0b6f2c1e-5d0a-4c39-9a57-3e1f7c8d2b44';

project_doc_adapter.registerEffects(shared_models.effects, 'models');

test('co-editors have the same models, and a run writes only those that it has trained', () => {
  open_project();
  set_intl(create_editor_intl({ intl_lang_name: 'en', tavlon_language: en_US.tavlon, blockly_language: {} }));
  app_store.dispatch(action_set_project_state({ is_coll_work: true }));
  shared_models.take_over(open_document());
  const friend = new MlModelManager();
  friend.load({});
  const [first = ''] = Object.keys(friend.get_saved());
  expect(ml_model_manager.get_model(first)).toBeDefined();

  const added = ml_model_manager.add_model('Runner');
  shared_models.share();
  expect(Object.keys(open_document().models)).toEqual([first, added]);

  project_doc_adapter.applyOpFromServer([['models', FRIENDS, { i: { id: FRIENDS, name: 'Jumper' } }]]);
  expect(ml_model_manager.has_name('Jumper')).toBe(true);

  const edited = vi.fn();
  project_doc_adapter.observe({ edited, replaced() {} });
  ml_model_manager.set_model(added, { training_times: 3 });
  shared_models.share();
  shared_models.share();
  expect(edited.mock.calls).toMatchObject([[[['models', added, { i: { training_times: 3 } }]]]]);
});

test('a work that has been co-edited since before there were models opens, and gets them', () => {
  const { models, ...old } = open_project();
  project_doc_adapter.createDocFromTPX(old as ProjectDocument, true);
  app_store.dispatch(action_set_project_state({ is_coll_work: true }));
  shared_models.take_over(open_document());
  const added = ml_model_manager.add_model('Runner');
  shared_models.share();
  expect(open_document().models[added]).toMatchObject({ name: 'Runner' });

  project_doc_adapter.createDocFromTPX(old as ProjectDocument, true);
  project_doc_adapter.applyOpFromServer([['models', { i: { [FRIENDS]: { id: FRIENDS, name: 'Jumper' } } }]]);
  expect(ml_model_manager.has_name('Jumper')).toBe(true);
});
