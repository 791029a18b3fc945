import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { co_editor_effects } from './co_editor_effects.ts';

export function install_realtime() {
  project_doc_adapter.registerEffects(co_editor_effects, 'co_editors');
}
