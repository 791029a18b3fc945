import { create_action, create_reducer } from '#app/store/actions.ts';

/** The traits are the service's type values, such as "happy", or the one below; empty without a face. */
export type FaceDetectResult = { age: number; emotion: string; face_shape: string; gender: string; glasses: string };

export type FaceTrait = Exclude<keyof FaceDetectResult, 'age'>;

type FaceDetectState = {
  result: FaceDetectResult;
  show_face_detecter: boolean;
  /** The data URL that the dialog has closed with; none if it was dismissed. */
  image?: string;
};

/** There is a face, but the service does not tell this trait. */
export const NOT_RECOGNIZED = 'not_recognized';

export const NO_FACE: FaceDetectResult = { age: Number.NaN, emotion: '', face_shape: '', gender: '', glasses: '' };

export const set_face_detect_result = create_action<FaceDetectResult>('face_detect/set_face_detect_result');
export const set_show_face_detecter = create_action<boolean>('face_detect/set_show_face_detecter');
export const confirm_face_image = create_action<string>('face_detect/confirm_face_image');

export const face_detect_state = create_reducer<FaceDetectState>(
  { result: NO_FACE, show_face_detecter: false },
  (on) => {
    on(set_face_detect_result, (state, result) => ({ ...state, result }));
    on(set_show_face_detecter, ({ result }, show_face_detecter) => ({ result, show_face_detecter }));
    on(confirm_face_image, ({ result }, image) => ({ result, show_face_detecter: false, image }));
  },
);
