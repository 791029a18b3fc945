import { useEffect, useState } from 'react';
import { xml_to_png } from './block_images.ts';

/** An image of a block element in the language shown, once it is drawn. */
export function useBlockImage(xml: string) {
  const [url, set_url] = useState<string>();
  useEffect(() => {
    xml_to_png(xml).then(set_url, console.error);
  }, [xml]);
  return url;
}

/** A first script, for dialogs that explain something. */
export const SAMPLE_SCRIPT = `<block type="start_on_click"><next><block type="repeat_n_times">
  <value name="times"><shadow type="math_number"><field name="NUM">4</field></shadow></value>
  <statement name="DO"><block type="self_go_forward">
    <value name="steps"><shadow type="math_number"><field name="NUM">10</field></shadow></value>
  </block></statement>
</block></next></block>`;
