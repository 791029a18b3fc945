import { provide_speech_service } from '#features/sounds/voice/speech_service.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { cancel_speech_recognition, get_text2audio_url, recognize_speech } from './cloud_ai_requests.ts';
import { translate_domain_functions } from './translate_functions.ts';

export function install_speech() {
  provide_speech_service({ get_text2audio_url, recognize_speech, cancel_speech_recognition });
  function_groups.add({ translate: translate_domain_functions });
}
