/*
 * Connects the auto player's blocks with one AutoController. The controller lives as long as the
 * module, so a model survives the restarts between generations, while auto_player_functions builds
 * its table from the parts it is given. A block's call passes through wrappers first: setting_up
 * skips clones, and playing checks that the entity may play. Results flow back through the
 * controller's host, which puts progress into the store and restarts or stops the program.
 */
import { app_store } from '#app/store/app_store.ts';
import { is_number } from '#app/utils/numbers.ts';
import { without_marking } from '#files/save/saved_mark.ts';
import { request_stop } from '#runtime/control/run_control.ts';
import { domain_error } from '#runtime/functions/domain_error.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { type DomainFunction, ResponderType } from '#vorn';
import { action_show_model_panel, action_update_model_panel } from '../ai_state.ts';
import { for_actors_only, items_of, numbers_of } from '../block_arguments.ts';
import { NO_ACTION } from '../blocks/auto_player_blocks.ts';
import { ml_model_manager } from '../models/ml_model_manager.ts';
import { AutoController } from './auto_controller.ts';

/**
 * Sent by the block that runs the game; the hat registered below responds to it.
 */
const AI_READY = { namespace: '', id: 'on_ai_ready' } as const;
/** Ms in which the other scripts get the game ready. */
const START_DELAY = 100;
/** Of all the frames in which the player does nothing, this share is offered as a sample. */
const IDLE_SHARE = 0.04;
/**
 * Counts the actor itself, so at most 99 clones are made.
 */
const MAX_ACTORS = 100;

export const auto_controller = new AutoController({
  models: ml_model_manager,
  // Read from the store at each call, so a change in the middle of a play takes effect.
  is_quick_mode: () => app_store.get_state().ai_state.is_quick_mode,
  show_panel: (progress) => app_store.dispatch(action_show_model_panel(progress)),
  update_panel: (progress) => app_store.dispatch(action_update_model_panel(progress)),
  // The runtime is looked up when a restart is due, not when the module loads.
  restart: () => get_vorn().get_runtime_manager().restart(),
  stop: request_stop,
  without_marking,
});

/**
 * Fractions pass, as sizes are rounded up later: 0.5 becomes 1 and 4.2 becomes 5, so the result
 * stays within 1 to 5.
 */
const is_outer_size = (size: unknown): size is number => is_number(size) && size > 0 && size <= 5;
const is_hidden_size = (size: unknown): size is number => is_number(size) && size >= 1 && size <= 9;

const init_new_model: DomainFunction = (args) => {
  const { model_name, input, output } = args;
  if (!is_outer_size(input) || !is_outer_size(output)) {
    // After an automatic restart, or once the actions are set, a wrong size is passed over in
    // silence. Before that it is an error, and the input is named first when both are wrong.
    if (auto_controller.is_auto_restart || auto_controller.has_actions) return;
    throw domain_error(`auto_player_${is_outer_size(input) ? 'output' : 'input'}_neuron_num_not_in_range`);
  }
  const hidden = items_of(args, 'LAYER');
  // An empty list passes and gives a network without hidden layers.
  if (!hidden.every(is_hidden_size)) throw domain_error('auto_player_neuron_num_not_in_range');
  // For example, input 2.5, one hidden layer of 4 and output 2 give the sizes [3, 4, 2].
  auto_controller.init_model(String(model_name), [input, ...hidden, output].map(Math.ceil));
};

const set_action: DomainFunction = (args) => {
  // The order carries meaning: the action at index i belongs to output i of the network, both in
  // deciding and in recording.
  const actions = items_of(args, 'ACTION').map(String);
  for (const [index, action] of actions.entries()) {
    // indexOf gives the first place of a name, so a repeat shows up as a smaller index: in flap,
    // dive, flap the third finds 0 < 2. Recording looks actions up in the same way and could not
    // reach the second one.
    if (actions.indexOf(action) < index) throw domain_error('auto_player_same_action');
    if (action === '?') throw domain_error('auto_player_use_question_mark_as_action');
  }
  auto_controller.set_actions(actions);
};

export function auto_player_functions(parts: FunctionParts): FunctionTable {
  const { vorn, stage, clones, in_this_run } = parts;
  const runtime = vorn.get_runtime_manager();
  const registry = vorn.get_registry();
  registry.register_action_type(AI_READY);
  registry.register({
    namespace: '',
    id: 'auto_player_on_ai_ready',
    respond: { to_action: AI_READY, type: ResponderType.Action, async: false, entity_specific: false },
  });

  const is_clone = (entity_id: string) => vorn.get_runtime_data().clone_id_2_original_id(entity_id) !== undefined;

  /** Clones run their actor's scripts too, but set nothing up. */
  const setting_up =
    (run: DomainFunction): DomainFunction =>
    (args, interpreter_id, entity_id, context) =>
      is_clone(entity_id) ? undefined : run(args, interpreter_id, entity_id, context);

  const playing =
    (run: DomainFunction): DomainFunction =>
    (args, interpreter_id, entity_id, context) => {
      // The check comes before the block's own work, so an entity that may not play changes
      // nothing. The controller lets clones pass, and everyone after an automatic restart.
      auto_controller.check_ai_actor(entity_id, is_clone(entity_id));
      return run(args, interpreter_id, entity_id, context);
    };

  /** Nothing when the run has too many clones already. */
  function make_clone(entity_id: string) {
    // Looked up before cloning, so that no runtime clone is made for an entity without an actor on
    // the stage.
    const source = stage.data.get_internal_actor(entity_id);
    const clone_id = source && runtime.clone_entity(entity_id, false);
    if (source && clone_id) clones.clone_actor(source, clone_id);
    return clone_id;
  }

  return {
    procedures_dropdown: ({ procedure_name }) => procedure_name,
    ...for_actors_only(parts, {
      auto_player_run_game_ai: setting_up(() => {
        // The timer lets the block return at once, and the hats start after the delay.
        setTimeout(
          in_this_run(() => runtime.send_action(AI_READY)),
          START_DELAY,
        );
      }),
      auto_player_init_new_model: setting_up(init_new_model),
      auto_player_use_model_supervised: setting_up(({ model_name }, _interpreter_id, entity_id) =>
        auto_controller.use_model([entity_id], String(model_name), 'backPropagation'),
      ),
      auto_player_use_model_unsupervised: setting_up(({ actor_num, model_name }, _interpreter_id, entity_id) => {
        // The actor takes one of the places: 20 asks for 19 clones, 500 for 99. Anything below 2,
        // or not a number, gives none, and the actor learns alone.
        const length = Math.min(Number(actor_num), MAX_ACTORS) - 1;
        // A clone that could not be made becomes an empty list, which flat removes. On the first
        // load the population is thus the number of entities that really exist.
        const clone_ids = Array.from({ length }, () => make_clone(entity_id) ?? []).flat();
        auto_controller.use_model([entity_id, ...clone_ids], String(model_name), 'evolution');
      }),
      auto_player_train_save_restart: playing(
        setting_up(({ algorithm_name, model_name }) =>
          auto_controller.prepare_for_train_save_and_restart(algorithm_name, String(model_name)),
        ),
      ),
      auto_player_set_action: playing(set_action),
      auto_player_set_feature: playing((args, _interpreter_id, entity_id) =>
        auto_controller.set_feature(numbers_of(args, 'FEATURE', 'not_assgin_ai_actor_feature'), entity_id),
      ),
      auto_player_make_decision: playing((_args, _interpreter_id, entity_id, context) => {
        // The action is the name of one of the user's procedures, which is put on the stack to
        // run. For NO_ACTION nothing is called.
        const action = auto_controller.make_decision(entity_id);
        if (action !== NO_ACTION) context.add_user_procedure_call_to_stack(action, entity_id, {});
      }),
      auto_player_record_features_for_action: playing(({ procedure_name }, _interpreter_id, entity_id) => {
        // Of 100 idle calls about 4 get through, so idling does not swamp the recording. Real
        // actions skip the draw and are offered each time.
        if (procedure_name === NO_ACTION && Math.random() >= IDLE_SHARE) return;
        auto_controller.record_features_for_action(String(procedure_name), entity_id);
      }),
      auto_player_actor_die: playing((_args, _interpreter_id, entity_id) => auto_controller.kill_actor(entity_id)),
      auto_player_actor_is_dead: playing((_args, _interpreter_id, entity_id) =>
        auto_controller.actor_is_dead(entity_id),
      ),
      auto_player_record_score_and_delete_actor: playing(({ val_name }, interpreter_id, entity_id) => {
        // Read while the clone still exists. A value that is not a number counts as 0, since NaN
        // would spoil the comparison of scores.
        const score = Number(runtime.get_variable(String(val_name), interpreter_id, entity_id)) || 0;
        // Before the score: the last one ends the run, and the stage then shows the project again.
        if (is_clone(entity_id)) runtime.destruct_entity(entity_id);
        else stage.data.get_internal_actor(entity_id)?.set_visible(false);
        // The controller keeps its own list of actors by id, so a clone that is already gone can
        // still be scored.
        auto_controller.record_score(entity_id, score);
      }),
    }),
  };
}
