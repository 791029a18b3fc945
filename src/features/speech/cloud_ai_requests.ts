/** Speech synthesis, speech recognition and translation, by the creation API. */

import { type AxiosRequestConfig, isAxiosError } from 'axios';
import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { was_told } from '#app/http/told_errors.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { RecognitionMissing } from '#features/sounds/voice/speech_service.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';

type TranslationRequest = { q: string; from: string; to: string };
type RecognitionAnswer = { err_msg?: string; result?: string[] };
type TranslationAnswer = { from: string; to: string; trans_result?: { src: string; dst: string }[] };

const NOT_SIGNED_IN = ['40000003', '40201001'];
/** The status of what the local services cannot do: trying again does not help. */
const NOT_IMPLEMENTED = 501;

/** Ms for which a script waits for an answer. The local service may need 20 s to speak a long text. */
const ANSWER_TIMEOUT = 25_000;

/** What each service says of its failures: by the server's `error_code`, or by the status. */
type Notices = Record<string, string | undefined>;
const speech_notices: Notices = {
  40201002: 'request_error/speech_times_reach_limit',
  40203001: 'request_error/speech_service_fail',
};
const notices = {
  synthesis: { ...speech_notices, [NOT_IMPLEMENTED]: 'request_error/no_voice', other: 'block_no_network' },
  recognition: { ...speech_notices, [NOT_IMPLEMENTED]: 'request_error/no_speech_recognition' },
  translation: {
    40201002: 'request_error/translate_times_reach_limit',
    40203001: 'request_error/backend_connect_baidu_translate_fail',
    [NOT_IMPLEMENTED]: 'request_error/no_translation',
    other: 'block_no_network',
  },
} satisfies Record<string, Notices>;

const show_notice = (content: string) => app_store.dispatch(show_toast({ content, type: 'notice' }));

/** The AI services are for signed-in users only. */
export function stop_and_ask_to_sign_in() {
  stop_if_running();
  void ask_to_sign_in();
  show_notice('request_error/need_user_log_in');
}

/** Gives nothing when the request has failed, after one notice; fails only where speech can never be recognised. */
async function post<Answer>(
  service: keyof typeof notices,
  path: string,
  data: object,
  limit: Pick<AxiosRequestConfig, 'signal' | 'timeout'> = { timeout: ANSWER_TIMEOUT },
) {
  try {
    return await http_request<Answer>(
      { method: 'POST', url: get_client_config().creation_api + path, data, withCredentials: true, ...limit },
      { caller_tells: true },
    );
  } catch (error) {
    const answer = isAxiosError(error) && error.response;
    if (!answer || was_told(error)) return undefined;
    const code = String(answer.data?.error_code);
    const { [code]: by_code, [String(answer.status)]: by_status, other }: Notices = notices[service];
    const notice = by_code ?? by_status ?? other;
    if (NOT_SIGNED_IN.includes(code)) stop_and_ask_to_sign_in();
    else if (notice) show_notice(notice);
    if (answer.status === NOT_IMPLEMENTED && service === 'recognition') throw new RecognitionMissing();
    return undefined;
  }
}

/** The empty text on any failure. */
export async function get_text2audio_url(text: string) {
  const body = { tex: text || ' ', ctp: 1, vol: 9 };
  const answer = await post<{ audioUrl?: string }>('synthesis', '/public-api/baidu-openapi/text2audio', body);
  return answer?.audioUrl ?? '';
}

let recognition: AbortController | undefined;

export const cancel_speech_recognition = () => recognition?.abort();

/** `recording` is a data URL, and `len` its size in bytes. Rejects on any failure. */
export async function recognize_speech(recording: string, len: number, language: string, format = 'wav') {
  const speech = recording.replace(/^.*?base64,/, '');
  const body = { format, rate: 16000, len, speech, lan: language === 'en' ? 'en' : 'zh' };
  // A long recording is sent slowly, and the user can close the dialog.
  recognition = new AbortController();
  const { signal } = recognition;
  const answer = await post<RecognitionAnswer>('recognition', '/public-api/baidu-openapi/tts/asr', body, { signal });
  if (answer?.err_msg !== 'success.') throw new Error('The speech was not recognised.');
  // The service punctuates, but programs compare the words alone.
  const text = String(answer.result?.[0] ?? '').replace(/[,，]/, '');
  return language === 'en' ? text : text.replace(/\p{P}$/u, '');
}

/** Nothing when the text could not be translated; the user has been told. */
export async function get_translation(request: TranslationRequest) {
  const answer = await post<TranslationAnswer>('translation', '/tavlon/work/translate', request);
  const first = answer?.trans_result?.[0];
  if (answer && !first) show_notice('request_error/translate_fail');
  return answer && first && { from: answer.from, to: answer.to, src: String(first.src), dst: String(first.dst) };
}
