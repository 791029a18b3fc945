import { app_store } from '#app/store/app_store.ts';
import { set_last_entity } from '#document/theatre/scene_view_cache.ts';

/** Coming back to a scene after a run shows what was selected there last. */
export function remember_last_entities() {
  let last = '';
  return app_store.subscribe(() => {
    const { current_scene, current_entity } = app_store.get_state().theatre_state;
    if (current_entity === last) return;
    last = current_entity;
    set_last_entity(current_scene, current_entity);
  });
}
