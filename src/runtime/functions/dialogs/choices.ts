import { answer_of } from '#stage/panel/ask_answer.ts';
import { type DomainFunction, text_of } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { get_running_actor } from '../stage_targets.ts';
import { ask_question, remove_bubble } from './bubbles.ts';

/** Where a run keeps what its user has chosen last. */
const CHOICE = '__stage_2d__choice__';
const CHOICE_INDEX = '__stage_2d__choice_index__';

/** A question with answers to choose from. */
export function choice_domain_functions({ vorn, stage, dialog_command_queue }: FunctionParts): FunctionTable {
  const dialog = stage.components.get_selection_dialog();
  const run_data = vorn.get_runtime_data();
  const last_choice = (entity_id: string, is_index: boolean) =>
    get_running_actor(stage, entity_id) &&
    (is_index ? (run_data.get_arbitrary_data(CHOICE_INDEX) ?? 0) : (run_data.get_arbitrary_data(CHOICE) ?? ''));

  const ask_and_choose: DomainFunction = (args, interpreter_id, entity_id, { runtime_manager }) => {
    const actor = get_running_actor(stage, entity_id);
    const choices = [args.CHOICE0, args.CHOICE1, args.CHOICE2, args.CHOICE3].filter((choice) => choice !== undefined);
    if (!actor || choices.length === 0) return;
    const question = text_of(args.question);
    const close = () => {
      remove_bubble(stage, entity_id);
      dialog.hide();
    };
    dialog_command_queue.store({
      lock: runtime_manager.get_thread_lock(entity_id, interpreter_id),
      execute(done) {
        const choose = (index: number) => {
          const choice = choices[index];
          run_data.set_arbitrary_data(CHOICE, typeof choice === 'string' ? answer_of(choice) : choice);
          run_data.set_arbitrary_data(CHOICE_INDEX, index + 1);
          close();
          done();
        };
        ask_question(stage, actor, question, (above) => dialog.show(choices.map(text_of), above, choose));
      },
      cancel: close,
    });
  };

  return {
    ask_and_choose,
    get_choice_or_index: ({ type }, _interpreter_id, entity_id) => last_choice(entity_id, type === 'select_index'),

    // Of older projects.
    get_choice: (_args, _interpreter_id, entity_id) => last_choice(entity_id, false),
    get_choice_index: (_args, _interpreter_id, entity_id) => last_choice(entity_id, true),
  };
}
