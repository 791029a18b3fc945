import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';
import { answer_of } from '#stage/panel/ask_answer.ts';
import { type DomainFunction, text_of } from '#vorn';
import { start_volume_meter, stop_volume_meter } from '../microphone/volume_meter.ts';
import { sound_manager } from '../sound_manager.ts';
import { speak } from '../voice/speech.ts';
import { VoiceDialog } from '../voice/voice_dialog.ts';
import { VoiceDialogController } from '../voice/voice_dialog_controller.ts';
import type { VoiceType } from '../voice/voice_looks.ts';

/** Keys of what a run remembers. */
const LANGUAGE = 'speaking_language';
const VOLUME = '__voice__volume__';
const RESULTS = { recognition: '__stage_2d__voice__answer__', recording: '__stage_2d__voice__record__' };

const RECORDING_PLAYBACK = 'asked recording';

const language_codes: Record<string, string> = {
  english: 'en',
  chinese: 'zh',
  french: 'fra',
  spanish: 'spa',
  japanese: 'jp',
};

/** Speaking, listening, recording an answer, and the microphone's loudness. */
export function voice_domain_functions({
  vorn,
  stage,
  dialog_command_queue,
  in_this_run,
}: FunctionParts): FunctionTable {
  const run_data = vorn.get_runtime_data();
  const remembered = (key: string) => text_of(run_data.get_arbitrary_data(key));
  const say = (text: unknown, on_over?: () => void) => speak(text_of(text), remembered(LANGUAGE), on_over);

  /** Made when a program first needs it. */
  let controller: VoiceDialogController | undefined;
  on_run_end(vorn.get_event_bus(), () => controller?.hide());

  /** Speaks the question, if there is one, and then opens the dialog. */
  const ask =
    (type: VoiceType): DomainFunction =>
    ({ text, TEXT, lang }, interpreter_id, entity_id, { runtime_manager }) => {
      const question = text_of(text ?? TEXT);
      let is_cancelled = false;
      let stop_question = () => {};
      dialog_command_queue.store({
        lock: runtime_manager.get_thread_lock(entity_id, interpreter_id),
        execute(done) {
          const open_dialog = in_this_run(() => {
            if (is_cancelled || !run_data.is_running()) return;
            controller ??= new VoiceDialogController(stage.events, new VoiceDialog(stage.app));
            controller.show_record_dialog(type, question, text_of(lang), (result) => {
              run_data.set_arbitrary_data(RESULTS[type], result);
              done();
            });
          });
          stop_question = say(question, open_dialog);
        },
        cancel() {
          is_cancelled = true;
          stop_question();
          controller?.hide();
        },
      });
    };

  return {
    play_words_audio: ({ text }) => void say(text),
    play_words_audio_wait({ text }, interpreter_id, entity_id, { runtime_manager }) {
      const lock = runtime_manager.get_thread_lock(entity_id, interpreter_id);
      say(text, () => lock.stop());
    },
    set_speaking_language({ language }) {
      run_data.set_arbitrary_data(LANGUAGE, language_codes[text_of(language)] ?? 'en');
    },

    self_ask_listen: ask('recognition'),
    voice_recognition: ask('recognition'),
    get_voice_answer: () => answer_of(remembered(RESULTS.recognition)),
    self_ask_record: ask('recording'),
    play_ask_record() {
      const url = remembered(RESULTS.recording);
      if (url) sound_manager.play_url(url, undefined, console.error, RECORDING_PLAYBACK);
      else console.warn('You have not recorded any voice');
    },

    enable_voice_detection({ state }) {
      if (state === 'open') void start_volume_meter((volume) => run_data.set_arbitrary_data(VOLUME, volume));
      else if (state === 'close') {
        stop_volume_meter();
        run_data.set_arbitrary_data(VOLUME, 0);
      }
    },
    get_voice_volume: () => run_data.get_arbitrary_data(VOLUME) ?? 0,
  };
}
