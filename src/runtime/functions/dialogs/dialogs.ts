import { hide_ask_wrap, show_ask_wrap } from '#stage/panel/question_state.ts';
import { type DomainFunction, text_of } from '#vorn';
import { get_entity_name, get_style_owner_id, is_scene } from '../entity_properties.ts';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';
import { function_message } from '../messages.ts';
import { get_running_actor } from '../stage_targets.ts';
import { ask_question, remove_bubble } from './bubbles.ts';
import { dialog_pages } from './dialog_pages.ts';

/** Where a run keeps what its user has answered last. */
const ANSWER = '__stage_2d__answer__';

/** What scripts wait for: the user reads on, or answers. One after the other, whoever asks. */
export function dialog_domain_functions({
  vorn,
  stage,
  dialog_command_queue,
  in_this_run,
}: FunctionParts): FunctionTable {
  const dialog = stage.components.get_stage_dialog();

  const show_dialog: DomainFunction = ({ actor, text }, interpreter_id, entity_id, { runtime_manager }) => {
    const speaker = stage.data.get_target(actor === '__self' ? entity_id : String(actor));
    if (!speaker) return;
    const speaker_id = get_style_owner_id(speaker);
    dialog_command_queue.store({
      lock: runtime_manager.get_thread_lock(speaker_id, interpreter_id),
      execute(done) {
        const line_width = dialog.get_max_content_width(is_scene(speaker) ? 'scene' : 'actor');
        const pages = dialog_pages(text_of(text), line_width, (part) => dialog.measure(part));
        const finish = () => {
          dialog.hide();
          done();
        };
        dialog.set_next_text(function_message('next'));
        for (const [index, page] of pages.entries()) {
          dialog.show_stage_dialog(speaker_id, get_entity_name(speaker_id), page, index < pages.length - 1, finish);
        }
      },
      cancel: () => dialog.hide(),
    });
  };

  return {
    create_stage_dialog: show_dialog,
    self_ask({ text }, interpreter_id, entity_id, { runtime_manager }) {
      const actor = get_running_actor(stage, entity_id);
      if (!actor) return;
      const question = text_of(text);
      dialog_command_queue.store({
        lock: runtime_manager.get_thread_lock(entity_id, interpreter_id),
        execute(done) {
          const take_answer = in_this_run((answer: string | number) => {
            vorn.get_runtime_data().set_arbitrary_data(ANSWER, answer);
            remove_bubble(stage, entity_id);
            done();
          });
          ask_question(stage, actor, question, (above) => show_ask_wrap(take_answer, above));
        },
        cancel() {
          remove_bubble(stage, entity_id);
          hide_ask_wrap();
        },
      });
    },
    get_answer: (_args, _interpreter_id, entity_id) =>
      get_running_actor(stage, entity_id) && (vorn.get_runtime_data().get_arbitrary_data(ANSWER) ?? ''),

    // Of older projects.
    show_stage_dialog: show_dialog,
  };
}
