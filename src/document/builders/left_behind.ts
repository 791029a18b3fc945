import { list_names } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { open_document } from '../open_document.ts';
import { saved_part } from '../saved_parts.ts';
import type { PackageDocument } from './saved_forms.ts';

/** The names of what an actor's scripts use, and only the project has. */
export function names_left_behind({ theatre: { entity } }: PackageDocument) {
  const scripts = JSON.stringify(entity.block_data_json);
  const lab_models = Object.entries(saved_part('ai_lab') as Record<string, { model_state: { model_name: string } }>);
  const things = {
    ...open_document().cloud_variables,
    ...open_document().theatre.videos,
    ...saved_part('matrix'),
    ...saved_part('models'),
    ...Object.fromEntries(lab_models.map(([id, { model_state }]) => [id, { name: model_state.model_name }])),
  };
  return Object.entries(things).flatMap(([id, { name }]) => (scripts.includes(id) ? name : []));
}

/** Whoever takes an actor elsewhere would find its scripts without these. */
export function tell_left_behind(names: string[]) {
  if (names.length === 0) return;
  const content_value = { names: list_names(names) };
  app_store.dispatch(show_toast({ content: 'package/left_behind', content_value, type: 'notice', timeout: 8000 }));
}
