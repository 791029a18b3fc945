import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { xml_to_png } from '#blocks/images/block_images.ts';
import { built_block_xml } from '#blocks/toolbox/toolbox_manage_whitelist.ts';
import { action_set_block_images } from './manage_toolbox_blocks_states.ts';

const cached = () => app_store.get_state().manage_toolbox_blocks_states.images;

/** Block type -> its element. What is built from the project is shown by an example. */
function elements_of(types: string[]) {
  const default_xml = get_block_xml_map();
  return types.flatMap((type): [string, string][] => {
    const xml = built_block_xml(type) || default_xml.get(type);
    return xml ? [[type, xml]] : [];
  });
}

/** The types that have an image, each with it; nothing until all are drawn. Other types end the drawing of these. */
export function useBlockImages(types: string[]) {
  const images = useAppSelector((state) => state.manage_toolbox_blocks_states.images);
  useEffect(() => {
    let is_wanted = true;
    const draw = async () => {
      for (const [type, xml] of elements_of(types)) {
        if (!is_wanted || type in cached()) continue;
        // Without an image the block stands there by its type.
        const image = await xml_to_png(xml).catch(() => '');
        app_store.dispatch(action_set_block_images({ images: { ...cached(), [type]: image } }));
      }
    };
    void draw();
    return () => {
      is_wanted = false;
    };
  }, [types]);
  const drawn = elements_of(types).map(([type]) => ({ type, image: images[type] }));
  return drawn.every(({ image }) => image !== undefined) ? drawn : undefined;
}
