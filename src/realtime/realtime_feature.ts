import { editor_parts } from '#document/editor_parts.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { cloud_variable_effects } from './cloud_variable_effects.ts';
import { co_editor_effects } from './co_editor_effects.ts';

export function install_realtime() {
  project_doc_adapter.registerEffects(cloud_variable_effects, 'cloud_variable');
  project_doc_adapter.registerEffects(co_editor_effects, 'co_editors');
  project_hooks.add({
    cloud_variables: { open: (tpx) => editor_parts.cloud_variables?.assign_db(tpx.cloud_variables) },
  });
}
