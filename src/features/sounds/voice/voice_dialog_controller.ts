import { read_as_data_url } from '#app/utils/read_files.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import type { StageEventBus } from '#stage/core/stage_event_bus.ts';
import { show_audio_notice } from '../audio_notice.ts';
import { AudioRecorder } from '../microphone/audio_recorder.ts';
import { recorder_notice } from '../microphone/microphone_notices.ts';
import { encode_wav } from '../microphone/wav.ts';
import { sound_manager } from '../sound_manager.ts';
import { get_speech_service, RecognitionMissing } from './speech_service.ts';
import type { VoiceDialog } from './voice_dialog.ts';
import { theatre_message, type VoiceType } from './voice_looks.ts';

type Dialog = Pick<VoiceDialog, 'show' | 'hide' | 'get_state' | 'set_state' | 'set_voice_record_duration'>;

type Request = {
  type: VoiceType;
  language: string;
  on_finish(result: string): void;
  /** The recognised text, or the recording as a data URL, from the moment the recorder has stopped. */
  result?: Promise<string>;
};

/** What speech recognition expects. */
const SAMPLE_RATE = 16000;
/** Milliseconds for a recording to be ready for the service. */
const READ_TIMEOUT = 15_000;
const PLAYBACK_ID = 'voice dialog';

/** Drives the voice dialog: records, plays back or recognises, and hands one text to the block that waits. */
export class VoiceDialogController {
  private readonly dialog: Dialog;
  private readonly recorder = new AudioRecorder({ sample_rate: SAMPLE_RATE });
  private request?: Request;

  constructor(events: StageEventBus, dialog: Dialog) {
    this.dialog = dialog;
    const buttons: Record<string, (request: Request) => unknown> = {
      recorder_btn: (request) => this.start_recording(request),
      terminate_btn: (request) => this.stop_recording(request),
      play_btn: (request) => this.play(request),
      stop_btn: () => sound_manager.stop(PLAYBACK_ID),
      cancel_btn: (request) => this.start_over(request),
      confirm_btn: async (request) => this.finish(request, (await request.result) ?? ''),
      close_btn: (request) => this.finish(request, ''),
    };
    events.add_listener('voice_dialog_btn:click', ({ type }) => this.request && buttons[type]?.(this.request));
    events.add_listener('voice_dialog:recorder_time_up', () => this.request && this.stop_recording(this.request));
  }

  /** `on_finish` gets the empty text when the user closes the dialog or there is no microphone. */
  show_record_dialog(type: VoiceType, question: string, language: string, on_finish: Request['on_finish']) {
    this.hide();
    this.request = { type, language, on_finish };
    this.dialog.show(type, question);
  }

  /** Drops the request without an answer, and releases the microphone. */
  hide() {
    if (!this.request) return;
    this.request = undefined;
    if (this.dialog.get_state() === 'recognizing') get_speech_service()?.cancel_speech_recognition();
    this.recorder.dispose();
    sound_manager.stop(PLAYBACK_ID);
    this.dialog.hide();
  }

  private finish(request: Request, result: string) {
    if (request !== this.request) return;
    this.hide();
    request.on_finish(result);
  }

  private async start_recording(request: Request) {
    try {
      if (await this.recorder.start_recording()) this.dialog.set_state('recording');
    } catch (error) {
      show_audio_notice(recorder_notice(error), 'notice');
      this.finish(request, '');
    }
  }

  private stop_recording(request: Request) {
    const recording = this.recorder.stop_recording();
    const wav = encode_wav(recording);
    if (request.type === 'recognition') return void this.recognize(request, wav);
    request.result = read_as_data_url(wav);
    this.dialog.set_voice_record_duration(Math.floor(recording.samples.length / SAMPLE_RATE));
    this.dialog.set_state('done');
  }

  private async recognize(request: Request, wav: Blob) {
    this.dialog.set_state('recognizing');
    const time_limit = AbortSignal.timeout(READ_TIMEOUT);
    try {
      const service = get_speech_service();
      if (!service) throw new Error('There is no speech service.');
      const data_url = await unless_aborted(time_limit, read_as_data_url(wav));
      if (request !== this.request) return;
      request.result = service.recognize_speech(data_url, wav.size, request.language, 'wav');
      const text = await request.result;
      if (request === this.request) this.dialog.set_state('success', text);
    } catch (error) {
      console.warn('Speech could not be recognised', error);
      if (request !== this.request) return;
      // The dialog would invite to try again.
      if (error instanceof RecognitionMissing) return this.finish(request, '');
      this.dialog.set_state(
        'failure',
        error === time_limit.reason ? theatre_message('recorder_no_network') : undefined,
      );
    }
  }

  private async play(request: Request) {
    const url = await request.result;
    if (!url || request !== this.request) return;
    const leave = (state: 'done' | 'failure') => () => request === this.request && this.dialog.set_state(state);
    sound_manager.play_url(url, leave('done'), leave('failure'), PLAYBACK_ID, leave('done'));
    this.dialog.set_state('playing');
  }

  private start_over(request: Request) {
    if (this.dialog.get_state() === 'playing') return;
    request.result = undefined;
    this.dialog.set_state('init');
  }
}
