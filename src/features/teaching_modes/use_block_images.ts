import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { xml_to_png, xmls_to_pngs } from '#blocks/images/block_images.ts';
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

/** The types that have an image, each with it; nothing until all are drawn. */
export function useBlockImages(types: string[]) {
  const images = useAppSelector((state) => state.manage_toolbox_blocks_states.images);
  useEffect(() => {
    const draw = async () => {
      const missing = elements_of(types).filter(([type]) => !(type in cached()));
      const elements = missing.map(([, xml]) => xml);
      // One that cannot be drawn stands there by its type, without taking the others along.
      const draw_alone = (xml: string) => xml_to_png(xml).catch(() => '');
      const drawn = await xmls_to_pngs(elements).catch(() => Promise.all(elements.map(draw_alone)));
      const added = Object.fromEntries(missing.map(([type], index) => [type, drawn[index] ?? '']));
      app_store.dispatch(action_set_block_images({ images: { ...cached(), ...added } }));
    };
    // Whoever ticks one category after the other does not wait for the blocks of each.
    const timer = setTimeout(draw, 200);
    return () => clearTimeout(timer);
  }, [types]);
  const drawn = elements_of(types).map(([type]) => ({ type, image: images[type] }));
  return drawn.every(({ image }) => image !== undefined) ? drawn : undefined;
}
