import { block_image_field, menu, number, project_menu } from '#blocks/definitions/building/arguments.ts';
import { blocks_of, reporter, statement, type TableBlock } from '#blocks/definitions/building/block_table.ts';
import { actors, choices, option } from '#blocks/definitions/building/options.ts';
import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';

const not_in_warp = (block: TableBlock): TableBlock => ({ ...block, extensions: ['disable_inside_warp_loop'] });

function motion_targets() {
  const stage = option('STAGE', 'stage');
  const is_scene = provider().get_current_entity() === provider().get_current_scene();
  return is_scene ? [stage, ...actors()] : [option('SELF', '__self'), ...actors(), stage];
}

const camera = block_image_field('BLOCK_CAMERA_HEAD');

export const camera_blocks = {
  ...blocks_of('CAMERA_HUE', {
    set_camera_status: not_in_warp(
      statement('SET_CAMERA_STATUS', camera, menu('status', choices(['TURN_ON', 'true'], ['TURN_OFF', 'false']))),
    ),
    set_camera_opcity: statement('SET_CAMERA_OPCITY', camera, number('opcity', 50, '0,100')),
    get_camera_data: reporter(
      'Number',
      'GET_CAMERA_DATA',
      camera,
      project_menu('target', 'actor', motion_targets),
      menu('action_type', choices(['MOTION', 'motion'], ['DIRECTION', 'direction'])),
    ),
  }),
  ...blocks_of('CAMERA_QRCODE_HUE', {
    turn_on_the_qrcode_camera: not_in_warp(statement('TURN_ON_THE_QRCODE_CAMERA', camera)),
    display_recognition_result: not_in_warp(statement('DISPLAY_RECOGNITION_RESULT', camera)),
    get_recognition_result: reporter(['String', 'Number'], 'GET_RECOGNITION_RESULT', camera),
    // Of older projects; the toolbox offers it no more.
    turn_on_the_camera: not_in_warp(
      statement('TURN_ON_THE_CAMERA', camera, menu('scan_type', choices(['QR_CODE', 'qr_code']))),
    ),
  }),
};

const face = block_image_field('BLOCK_AI_COGNITIVE_HEAD');

/** Asks whether the face's trait is one of these values; each has its text under its name in capitals. */
const has_trait = (message: string, trait: string, values: string[]) =>
  reporter(
    'Boolean',
    message,
    face,
    menu(trait, choices(...values.map((value): [string, string] => [value.toUpperCase(), value]))),
  );

const EMOTIONS = ['happy', 'fear', 'angry', 'disgust', 'sad', 'surprise', 'neutral', 'pouty', 'grimace'];

export const face_blocks = blocks_of('AI_COGNITIVE_HUE', {
  capture_or_upload_face_pic: not_in_warp(statement('CAPTURE_OR_UPLOAD_FACE_PIC', face)),
  get_face_age: reporter('Number', 'GET_FACE_AGE', face),
  get_emotion_result: reporter('String', 'GET_EMOTION_RESULT', face),
  get_emotion: has_trait('GET_EMOTION', 'emotion', EMOTIONS),
  get_face_shape_result: reporter('String', 'GET_FACE_SHAPE_RESULT', face),
  get_face_shape: has_trait('GET_FACE_SHAPE', 'face_shape', ['square', 'triangle', 'oval', 'heart', 'round']),
  get_gender: has_trait('GET_GENDER', 'gender', ['male', 'female']),
  get_glasses: has_trait('GET_GLASSES', 'glasses', ['sun', 'common', 'none']),
});
