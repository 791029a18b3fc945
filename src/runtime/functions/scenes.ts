import { get_screen_id_by_name, get_screens_order } from '../control/run_lookups.ts';
import { domain_error } from './domain_error.ts';
import type { FunctionParts, FunctionTable } from './function_parts.ts';
import { has_uuid } from './stage_targets.ts';

/** The scene that a program names by number, name, id or as a neighbour; nothing where there is no neighbour. */
function find_scene(screen: unknown, current: string | undefined): string | undefined {
  const order = get_screens_order();
  if (typeof screen === 'number') {
    const scene_id = order[screen - 1];
    if (scene_id === undefined) throw domain_error('switch_to_screen_num_invalid');
    return scene_id;
  }
  if (typeof screen !== 'string') throw domain_error('switch_to_screen_data_invalid');
  if (screen === '__next_scene' || screen === '__previous_scene') {
    const at = order.indexOf(current ?? '');
    return at < 0 ? undefined : order[at + (screen === '__next_scene' ? 1 : -1)];
  }
  if (has_uuid(screen)) return screen;
  const scene_id = get_screen_id_by_name(screen);
  if (scene_id === undefined) throw domain_error('switch_to_screen_name_invalid');
  return scene_id;
}

/** Whether that is the scene; nothing for what names no scene. */
function is_scene(screen: unknown, current: string): boolean | undefined {
  if (typeof screen === 'number') return get_screens_order()[screen - 1] === current;
  if (typeof screen !== 'string') return undefined;
  const scene_id = has_uuid(screen) ? screen : get_screen_id_by_name(screen);
  return scene_id === undefined ? undefined : scene_id === current;
}

/** How the stage names a transition. A direction is chosen for some of them only. */
function transition_name(transition: unknown, direction: unknown) {
  if (transition === 'distrot') return 'distort';
  if (transition === 'fadeInOut') return 'fade_in_out';
  return transition === 'slide' || transition === 'bounce' ? `${transition}_${direction}` : String(transition);
}

export function scene_domain_functions({ vorn, stage, input, in_this_run }: FunctionParts): FunctionTable {
  const manager = vorn.get_runtime_manager();

  /** The scripts of the new scene begin when the stage shows it. */
  const switch_to_selected_screen = (scene_id: string) => {
    const enter = in_this_run(() => {
      manager.change_running_group(scene_id);
      manager.send_action({ id: 'running_group_activated', namespace: '' });
      manager.send_action({ id: 'scene_on_change', namespace: '', value: scene_id });
      input.release_pressed();
    });
    stage.scenes.set_current_scene(scene_id, enter);
  };

  return {
    get_current_scene: ({ scene }) => scene,
    get_sensing_current_scene: ({ scene }) => scene,
    switch_to_screen({ screen }) {
      // Asked every frame, "the next scene" means the same one until that has come in.
      const scene_id = find_scene(screen, stage.scenes.get_entered_scene());
      if (scene_id !== undefined) switch_to_selected_screen(scene_id);
    },
    set_scene_transition({ transition, direction }) {
      if (stage.scenes.set_transition_type(transition_name(transition, direction))) {
        throw domain_error('do_not_support_effect');
      }
    },
    check_screen({ is_stay, screen }) {
      const current = stage.scenes.get_current_scene();
      const is_there = (current !== undefined && is_scene(screen, current)) || false;
      return is_there === (is_stay === 'true');
    },
  };
}
