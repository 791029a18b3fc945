import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';
import { text_of } from '#vorn';
import type { TranslateDialog } from './translate_dialog.ts';
import { request_text, translate_text } from './translation.ts';

export function translate_domain_functions({
  vorn,
  stage,
  dialog_command_queue,
  in_this_run,
}: FunctionParts): FunctionTable {
  /** Made when a program first needs it. */
  let dialog: TranslateDialog | undefined;
  on_run_end(vorn.get_event_bus(), () => dialog?.hide());

  async function prepare_dialog(text: string, language: string) {
    const translation = await translate_text(text, language);
    if (!translation) return undefined;
    const { TranslateDialog } = await import('./translate_dialog.ts');
    dialog ??= new TranslateDialog(stage.app);
    return translation;
  }

  return {
    translate({ text, language }, interpreter_id, entity_id, { runtime_manager }) {
      if (!text) return;
      let is_cancelled = false;
      dialog_command_queue.store({
        lock: runtime_manager.get_thread_lock(entity_id, interpreter_id),
        execute(done) {
          prepare_dialog(text_of(text), text_of(language)).then(
            in_this_run((translation) => (translation && !is_cancelled ? dialog?.show(translation, done) : done())),
            (error) => {
              console.error(error);
              done();
            },
          );
        },
        cancel() {
          is_cancelled = true;
          dialog?.hide();
        },
      });
    },

    /** A text that cannot be translated stays as it is. */
    translate_result({ text, language }) {
      if (!text) return '';
      const source = text_of(text);
      return translate_text(source, text_of(language)).then((translation) => translation?.dst ?? request_text(source));
    },
  };
}
