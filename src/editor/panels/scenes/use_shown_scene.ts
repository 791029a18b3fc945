import { useSyncExternalStore } from 'react';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

function subscribe(on_change: () => void) {
  const { events } = get_stage_facade().core;
  events.add_listener('scene:current_scene_changed', on_change);
  return () => events.remove_listener('scene:current_scene_changed', on_change);
}

/** The scene on the stage. A running program changes it too. */
export const useShownScene = () => useSyncExternalStore(subscribe, () => get_stage_facade().get_current_scene_id());
