// @vitest-environment page
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, type TestBlock, text } from '#vorn/testing';
import { stop_all_audio } from '../stop_all_audio.ts';
import { audible } from '../testing/fake_howler.ts';
import { provide_speech_service, RecognitionMissing, type SpeechService } from '../voice/speech_service.ts';
import { voice_domain_functions } from './voice_functions.ts';

const seen = vi.hoisted(() => ({ state: 'hidden', text: '', is_microphone_open: false, is_refused: false }));

vi.mock('howler', () => import('../testing/fake_howler.ts'));
vi.mock('../voice/voice_dialog.ts', () => ({
  VoiceDialog: class {
    show = (_type: string, question: string) => this.set_state('init', question);
    hide = () => this.set_state('hidden');
    set_state = (state: string, text = '') => Object.assign(seen, { state, text });
    get_state = () => seen.state;
    set_voice_record_duration() {}
  },
}));
vi.mock('../microphone/audio_recorder.ts', () => ({
  AudioRecorder: class {
    async start_recording() {
      if (seen.is_refused) throw Object.assign(new Error(), { name: 'NotAllowedError' });
      seen.is_microphone_open = true;
      return true;
    }
    stop_recording() {
      this.dispose();
      return { samples: new Float32Array(100), sample_rate: 16000 };
    }
    dispose = () => Object.assign(seen, { is_microphone_open: false });
  },
}));
vi.spyOn(console, 'warn').mockImplementation(() => {});
vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] });

const service = {
  get_text2audio_url: vi.fn<SpeechService['get_text2audio_url']>(),
  recognize_speech: vi.fn<SpeechService['recognize_speech']>(),
  cancel_speech_recognition: vi.fn(),
};
provide_speech_service(service);
function_groups.add({ voice: voice_domain_functions });
const theatre = open_theatre();
theatre.add_actor('cat');

beforeEach(() => {
  seen.is_refused = false;
  service.cancel_speech_recognition.mockClear();
  service.get_text2audio_url.mockResolvedValue('');
  service.recognize_speech.mockResolvedValue('12.5');
});
afterEach(() => {
  theatre.manager.stop();
  stop_all_audio();
});

const listen = [block('self_ask_listen', { text: text('Age?'), lang: 'en' }), note(block('get_voice_answer'))];

const reach = (state: string) => vi.waitFor(() => expect(seen.state).toBe(state));
function begin(script: TestBlock[]) {
  theatre.begin([entity('cat', [start, ...script])]);
  theatre.pass_frames(2);
}
async function press(...steps: [button: string, state: string][]) {
  for (const [button, state] of steps) {
    theatre.stage.events.fire('voice_dialog_btn:click', { type: `${button}_btn` });
    await reach(state);
  }
  theatre.pass_frames(2);
}

test('a question that cannot be spoken is asked in writing, and the answer is a number', async () => {
  begin(listen);
  await reach('init');
  expect(seen.text).toBe('Age?');
  await press(['recorder', 'recording'], ['terminate', 'success'], ['confirm', 'hidden']);
  expect(theatre.noted()).toEqual([12.5]);
  expect(service.recognize_speech).toHaveBeenCalledWith(expect.stringMatching(/^data:audio\/wav/), 244, 'en', 'wav');
});

test('a refused microphone gives the empty answer and a notice', async () => {
  seen.is_refused = true;
  begin(listen);
  await reach('init');
  await press(['recorder', 'hidden']);
  expect(theatre.noted()).toEqual(['']);
  expect(app_store.get_state().toast_state.toasts[0]?.content).toBe('record_error/pc_permission_error');
});

test('where speech cannot be recognised the script goes on at once, with the empty answer', async () => {
  service.recognize_speech.mockRejectedValueOnce(new RecognitionMissing());
  begin(listen);
  await reach('init');
  await press(['recorder', 'recording'], ['terminate', 'hidden']);
  expect(theatre.noted()).toEqual(['']);
});

test('an answer that comes after the dialog was closed reaches no later question', async () => {
  const answer = new Promise<(text: string) => void>((asked) => {
    service.recognize_speech.mockImplementationOnce(() => new Promise(asked));
  });
  begin([...listen, ...listen]);
  await reach('init');
  await press(['recorder', 'recording'], ['terminate', 'recognizing']);
  const give_answer = await answer;
  await press(['close', 'hidden']);
  await reach('init');
  give_answer('late');
  await vi.advanceTimersByTimeAsync(0);
  expect([seen.state, theatre.noted()]).toEqual(['init', ['']]);
  expect(service.cancel_speech_recognition).toHaveBeenCalledOnce();
});

test('a recording that is never ready ends in a failure, and can be made again', async () => {
  vi.spyOn(FileReader.prototype, 'readAsDataURL').mockImplementationOnce(() => {});
  const time_limit = new AbortController();
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(time_limit.signal);
  begin(listen);
  await reach('init');
  await press(['recorder', 'recording'], ['terminate', 'recognizing']);
  time_limit.abort();
  await vi.advanceTimersByTimeAsync(0);
  expect(seen).toMatchObject({ state: 'failure', text: 'recorder_no_network' });
  await press(['recorder', 'recording'], ['terminate', 'success'], ['confirm', 'hidden']);
  expect(theatre.noted()).toEqual([12.5]);
});

test('a kept recording is played by its block', async () => {
  begin([block('self_ask_record', { TEXT: text('') }), block('play_ask_record')]);
  await press(['recorder', 'recording'], ['terminate', 'done'], ['cancel', 'init']);
  await press(['recorder', 'recording'], ['terminate', 'done'], ['confirm', 'hidden']);
  await vi.waitFor(() => expect(audible()).toMatchObject([{ url: expect.stringMatching(/^data:audio\/wav/) }]));
});

test('stopping the program releases the microphone, and its question opens no dialog afterwards', async () => {
  begin(listen);
  await reach('init');
  await press(['recorder', 'recording']);
  theatre.manager.stop();
  expect(seen).toMatchObject({ state: 'hidden', is_microphone_open: false });

  service.get_text2audio_url.mockResolvedValue('speech');
  begin(listen);
  await vi.waitFor(() => expect(audible()).toHaveLength(1), { interval: 1 });
  theatre.manager.stop();
  stop_all_audio();
  expect([seen.state, audible()]).toEqual(['hidden', []]);
});
