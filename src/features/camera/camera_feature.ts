import { app_store } from '#app/store/app_store.ts';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { action_set_show_qrscan_result } from '#document/theatre/theatre_actions.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import ai_cognitive from './block_images/ai_cognitive.svg?inline';
import ai_cognitive_head from './block_images/ai_cognitive_head.svg?inline';
import camera from './block_images/camera.svg?inline';
import camera_head from './block_images/camera_head.svg?inline';
import { camera_blocks, face_blocks } from './camera_blocks.ts';
import { camera_categories, camera_help } from './camera_categories.ts';
import { set_show_scanner } from './camera_state.ts';
import { set_show_face_detecter } from './face_detect_state.ts';

const load = () => import('./camera_extension.ts');
const { dispatch } = app_store;

export function install_camera() {
  block_images.add({
    BLOCK_CAMERA_ICON: camera,
    BLOCK_CAMERA_HEAD: camera_head,
    BLOCK_AI_COGNITIVE_ICON: ai_cognitive,
    BLOCK_AI_COGNITIVE_HEAD: ai_cognitive_head,
  });
  categories.add(camera_categories);
  added_converters.add({ camera: async () => (await import('./camera_converters.ts')).camera_converters });
  flyout_help_texts.add(camera_help);
  block_definitions.add({ ...camera_blocks, ...face_blocks });
  extensions.add({ camera: { switches: ['camera', 'cognitive'], start: async () => (await load()).start_camera() } });
  lab_extension_items.add({
    camera: { image: '#iconAR', report_name: 'AR' },
    cognitive: { image: '#iconrenzhiAI', report_name: '认知AI' },
  });
  overlays.add({
    qrcode_scanner: {
      place: 'page',
      is_shown: (state) => state.camera_state.show_scanner,
      close: () => dispatch(set_show_scanner(false)),
      load: async () => (await load()).QrcodeScannerComponent,
    },
    qrscan_result: {
      place: 'stage',
      is_shown: (state) => state.theatre_state.show_qrscan_result,
      close: () => dispatch(action_set_show_qrscan_result(false)),
      load: async () => (await load()).QrscanResultComponent,
    },
    face_detecter: {
      place: 'page',
      is_shown: (state) => state.face_detect_state.show_face_detecter,
      close: () => dispatch(set_show_face_detecter(false)),
      load: async () => (await load()).FaceDetecterComponent,
    },
  });
}
