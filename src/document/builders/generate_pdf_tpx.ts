import { get_language } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_styles_of } from '../entities/owned_styles.ts';
import { get_scene_actor_ids } from '../entities/scene_actors.ts';
import { open_document } from '../open_document.ts';
import { pick_ids } from './map_values.ts';
import type { TeachPlanDocument } from './saved_forms.ts';

/** What a teaching plan shows of the open project. */
export function generate_pdf_tpx(): TeachPlanDocument {
  const { theatre, variables } = open_document();
  const { project_state, theatre_state, userinfo_state } = app_store.get_state();
  return structuredClone({
    user_name: userinfo_state.nickname,
    preview_url: '',
    project_name: project_state.work_name,
    project_id: project_state.work_id,
    variable: { ...variables, ...open_document().cloud_variables },
    // In the order of the sprite list, which the page keeps.
    actors: pick_ids(
      theatre.actors,
      theatre.scenes_order.flatMap((id) => get_scene_actor_ids(id)),
    ),
    scenes: theatre.scenes,
    styles: get_styles_of(),
    videos: theatre.videos,
    scenes_order: theatre.scenes_order,
    stage_type: theatre_state.stage_type,
    language: get_language(),
  });
}
