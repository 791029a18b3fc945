import { afterEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { set_last_entity } from '#document/theatre/scene_view_cache.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { select_scene_entity } from './select_scene_entity.ts';

afterEach(() => vi.restoreAllMocks());

test.each([
  ['the scene itself', SCENE, SCENE],
  ['an actor that a co-editor has removed since', 'gone', MASCOT],
  ['nothing yet', '', MASCOT],
])('back in a scene where the user was on %s', (_, last, selected) => {
  open_project();
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: 'other', current_scene: 'other' }));
  set_last_entity(SCENE, last);
  const dispatch = vi.spyOn(app_store, 'dispatch');
  select_scene_entity(SCENE);
  expect(dispatch).toHaveBeenCalledWith(
    action_select_entity({ current_entity: selected, hide_entity_editor: true, current_scene: SCENE }),
  );
});
