import {
  bare_call,
  type ConverterTable,
  input,
  quoted,
  quoted_field,
  reporter,
  statement,
} from '#blocks/generators/converter_table.ts';
import { actor } from '#blocks/generators/project_names.ts';

const of_face = (name: string) => ({ js: bare_call(name), py: reporter(name) });

export const camera_converters: ConverterTable = {
  capture_or_upload_face_pic: (read) => `${read.pick('', 'Tavlon.')}capture_or_upload_face_pic()\n`,
  get_face_age: of_face('get_face_age'),
  get_emotion_result: of_face('get_emotion_result'),
  get_face_shape_result: of_face('get_face_shape_result'),
  get_emotion: of_face('emotion_is_{emotion}'),
  get_gender: of_face('gender_is_{gender}'),
  get_face_shape: of_face('face_shape_is_{face_shape}'),
  get_glasses: of_face('glasses_is_{glasses}'),

  set_camera_status: statement('set_camera_status', quoted_field('status')),
  set_camera_opcity: statement('set_camera_opcity', input('opcity')),
  get_camera_data: reporter('get_camera_data', quoted_field('action_type'), quoted(actor('target'))),
  turn_on_the_qrcode_camera: statement('turn_on_the_qrcode_camera'),
  turn_on_the_camera: statement('turn_on_the_camera', quoted_field('scan_type')),
  display_recognition_result: statement('display_recognition_result'),
  get_recognition_result: reporter('get_recognition_result'),
};
