/** Nobody can recognise speech here, and the user has been told. */
export class RecognitionMissing extends Error {}

/** What the maker's servers do for the voice blocks. */
export type SpeechService = {
  /** Resolves with the empty text after it has told the user why there is no URL. */
  get_text2audio_url(text: string): Promise<string>;
  recognize_speech(data_url: string, size: number, language: string, format: 'wav'): Promise<string>;
  cancel_speech_recognition(): void;
};

let service: SpeechService | undefined;

export function provide_speech_service(provided: SpeechService) {
  service = provided;
}

/** Without one, texts are spoken by the system's voices, and recognition fails. */
export const get_speech_service = () => service;
