import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { cloud_list_blocks, cloud_variable_blocks } from './cloud_blocks.ts';
import { cloud_variable_effects, sync_cv_records } from './cloud_variable_effects.ts';

export function install_cloud_variables() {
  block_definitions.add({ ...cloud_variable_blocks, ...cloud_list_blocks });
  project_doc_adapter.registerEffects(cloud_variable_effects, 'cloud_variable');
  project_hooks.add({ cloud_variables: { open: sync_cv_records } });
}
