import { create_registry } from '#app/registry.ts';
import { Plyk } from '#plyk';

/** The images themselves, not their URLs: they must also show in images that are made of blocks. */
const files = import.meta.glob<string>('./images/*.svg', { eager: true, query: '?inline', import: 'default' });

/** By the key with which blocks name them. */
export const block_images = create_registry<string>('block image');

/** Key -> file. */
const images = {
  BLOCK_ACTIONS_ICON: 'actions',
  BLOCK_APPEARANCE_ICON: 'appearance',
  BLOCK_CONTROL_ICON: 'control',
  BLOCK_EVENTS_ICON: 'events',
  BLOCK_LIST_ICON: 'list',
  BLOCK_OPERATORS_ICON: 'operators',
  BLOCK_PEN_ICON: 'pen',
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
};

for (const [key, name] of Object.entries(images)) block_images.add({ [key]: files[`./images/${name}.svg`] ?? '' });

/** Width and height of the images within texts. */
const IMAGE_SIZE = '20';

/** Gives the engine the images of the blocks. It must be done before blocks are made. */
export function install_block_icon_msgs() {
  block_images.each((key, image) => {
    Plyk.Msg[key] = image;
  });
  Plyk.Msg.BLOCK_TYPE_ICON_WIDTH = IMAGE_SIZE;
}
