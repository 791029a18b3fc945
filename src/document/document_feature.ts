import { register_doc_effects } from './effects/register_doc_effects.ts';
import { cancel_style_loading } from './entities/load_styles.ts';
import { project_hooks } from './project_hooks.ts';
import { forget_last_entity, revoke_scene_shot } from './theatre/scene_view_cache.ts';

function close() {
  cancel_style_loading();
  forget_last_entity();
  revoke_scene_shot();
}

export function install_document() {
  register_doc_effects();
  project_hooks.add({ document: { close } });
}
