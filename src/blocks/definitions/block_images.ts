import { Plyk } from '#plyk';

/** The images themselves, not their URLs: they must also show in images that are made of blocks. */
const files = import.meta.glob<string>('./images/*.svg', { eager: true, query: '?inline', import: 'default' });

/** Key by which blocks name an image -> its file. */
const images = {
  BLOCK_ACTIONS_ICON: 'actions',
  BLOCK_APPEARANCE_ICON: 'appearance',
  BLOCK_CONTROL_ICON: 'control',
  BLOCK_EVENTS_ICON: 'events',
  BLOCK_LIST_ICON: 'list',
  BLOCK_OPERATORS_ICON: 'operators',
  BLOCK_PEN_ICON: 'pen',
  BLOCK_PHYSICS_ICON: 'physics',
  BLOCK_PROCEDURE_ICON: 'procedure',
  BLOCK_PROCEDURE_HEAD_ICON: 'procedure_head',
  BLOCK_SENSING_ICON: 'sensing',
  BLOCK_SOUND_ICON: 'sound',
  BLOCK_VARIABLES_ICON: 'variables',
  BLOCK_CLONE_ICON: 'clone',
  BLOCK_KEYBOARD_ICON: 'keyboard',
  BLOCK_MSG_ICON: 'message',
  BLOCK_START_ICON: 'start',
  BLOCK_TAB_ICON: 'tap',
  BLOCK_AI_ICON: 'ai',
  BLOCK_GAME_AI_ICON: 'game_ai',
  BLOCK_AI_HEAD_ICON: 'ai_head',
  BLOCK_CLOUD_ICON: 'cloud',
  BLOCK_ADVANCED_ICON: 'advanced',
  BLOCK_CAMERA_ICON: 'camera',
  BLOCK_VIDEO_ICON: 'video',
  BLOCK_AI_COGNITIVE_ICON: 'ai_cognitive',
  BLOCK_MIDIMUSIC_ICON: 'midi_music',
  BLOCK_CLOUD_VAR_HEAD: 'cloud_variable_head',
  BLOCK_CLOUD_LIST_HEAD: 'cloud_list_head',
  BLOCK_CAMERA_HEAD: 'camera_head',
  BLOCK_VIDEO_HEAD: 'video_head',
  BLOCK_NOLVO_HEAD: 'feather_head',
  BLOCK_AI_COGNITIVE_HEAD: 'ai_cognitive_head',
  BLOCK_PHYSICS2_HEAD: 'physics_head',
  BLOCK_MOBILE_CONTROL_HEAD: 'phone_controller',
  BLOCK_MOBILE_SLOPE_HEAD: 'phone_tilt',
  BLOCK_MOBILE_SHAKE_HEAD: 'phone_shake',
};

/** Width and height of the images within texts. */
const IMAGE_SIZE = '20';

/** Gives the engine the images of the blocks. It must be done before blocks are made. */
export function install_block_icon_msgs() {
  for (const [key, name] of Object.entries(images)) Plyk.Msg[key] = files[`./images/${name}.svg`] ?? '';
  Plyk.Msg.BLOCK_TYPE_ICON_WIDTH = IMAGE_SIZE;
}
