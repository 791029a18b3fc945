import { is_mobile } from '#app/device/device_detect.ts';
import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { stop_and_ask_to_sign_in } from '#features/speech/cloud_ai_requests.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';
import type { DomainFunction } from '#vorn';
import {
  type FaceTrait,
  NO_FACE,
  NOT_RECOGNIZED,
  set_face_detect_result,
  set_show_face_detecter,
} from '../face_detect_state.ts';
import { when_closed } from '../when_closed.ts';
import { fetch_face_detect_result } from './face_request.ts';

const { dispatch } = app_store;
const face = () => app_store.get_state().face_detect_state.result;
const ai_text = (key: string) => get_domain_messages(MessageDomain.VelmoraAI).messages[key] ?? key;

/** A dismissed dialog clears the result; a failed request leaves it as it was. */
async function detect_face(signal: AbortSignal) {
  dispatch(set_show_face_detecter(true));
  await when_closed((state) => state.face_detect_state.show_face_detecter);
  const { image } = app_store.get_state().face_detect_state;
  const result = image ? await fetch_face_detect_result(image, signal) : NO_FACE;
  if (result && !signal.aborted) dispatch(set_face_detect_result(result));
}

export function face_domain_functions({ vorn, scanner_command_queue }: FunctionParts): FunctionTable {
  let detection = new AbortController();
  let has_told_limits = false;

  /** Face shapes and glasses are beyond the local services, and a program that asks for them would never know. */
  function trait_of(name: FaceTrait) {
    const trait = face()[name];
    if (trait === NOT_RECOGNIZED && (name === 'face_shape' || name === 'glasses') && !has_told_limits) {
      has_told_limits = true;
      dispatch(show_toast({ content: 'face_detect/shape_and_glasses_not_supported', type: 'notice' }));
    }
    return trait;
  }
  /** The block's menu has the name of the trait. */
  const has_trait =
    (name: FaceTrait): DomainFunction =>
    (args) =>
      trait_of(name) !== '' && trait_of(name) === args[name];
  const trait_text = (trait: string) => (trait ? ai_text(trait) : Number.NaN);

  const cancel = () => {
    detection.abort();
    dispatch(set_show_face_detecter(false));
  };
  on_run_end(vorn.get_event_bus(), () => {
    cancel();
    dispatch(set_face_detect_result(NO_FACE));
    has_told_limits = false;
  });

  return {
    capture_or_upload_face_pic(_args, interpreter_id, entity_id, { runtime_manager }) {
      if (is_mobile())
        dispatch(show_toast({ content: ai_text('not_support_yet'), type: 'notice', disable_intl: true }));
      else if (!app_store.get_state().userinfo_state.is_login) stop_and_ask_to_sign_in();
      else {
        scanner_command_queue.store({
          lock: runtime_manager.get_thread_lock(entity_id, interpreter_id),
          execute(done) {
            detection = new AbortController();
            void detect_face(detection.signal).finally(done);
          },
          cancel,
        });
      }
    },
    get_face_age: () => face().age || Number.NaN,
    get_emotion_result: () => trait_text(trait_of('emotion')),
    get_face_shape_result: () => trait_text(trait_of('face_shape')),
    get_emotion: has_trait('emotion'),
    get_face_shape: has_trait('face_shape'),
    get_gender: has_trait('gender'),
    get_glasses: has_trait('glasses'),
  };
}
