/** Actors that a teacher has hidden play their part on the stage, but the class can neither edit nor move them. */
import { app_store } from '#app/store/app_store.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { TuitionMode } from './switch_mode_dialog_states.ts';

export function can_edit_actor_in_tuition_mode(actor_id: string) {
  const { switch_mode_dialog_states, theatre_state } = app_store.get_state();
  const is_hidden = theatre_state.actors[actor_id]?.editable_in_tuition_mode === false;
  return !is_hidden || switch_mode_dialog_states.current_mode !== TuitionMode.STUDENT;
}

export function apply_actor_draggable(actor_id: string) {
  const actor = app_store.get_state().theatre_state.actors[actor_id];
  if (!actor) return;
  get_stage_facade()
    .get_actor_by_id(actor_id)
    ?.set_draggable(!actor.lock && can_edit_actor_in_tuition_mode(actor_id));
}

/** A class that comes upon a hidden actor, by a change of mode, scene or project, is shown its scene instead. */
export function keep_off_hidden_actors() {
  const is_on_hidden = () => !can_edit_actor_in_tuition_mode(app_store.get_state().theatre_state.current_entity);
  const leave = () => {
    if (!is_on_hidden()) return;
    const { current_scene } = app_store.get_state().theatre_state;
    get_stage_facade().hide_editor();
    app_store.dispatch(action_select_entity({ current_entity: current_scene, current_scene }));
  };
  // Whoever has selected the actor finishes first.
  app_store.subscribe(() => is_on_hidden() && queueMicrotask(leave));
}
