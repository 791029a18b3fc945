/** What each block holds when it is taken from the toolbox, as XML. */

import { escape_xml } from '#app/utils/texts.ts';
import { Plyk } from '#plyk';

/** The if block stands in the toolbox twice: once as it is, once with an else. */
const WITHOUT_ELSE = 'controls_if_1';

const contents = new Map<string, string>();

/** `content` goes into the block's element; "%{BKY_KEY}" in it is a text of the language shown. */
export function define_block_xml(type: string, content = '') {
  contents.set(type, content);
}

const in_language = (content: string) =>
  content.replace(/%\{BKY_(\w+)\}/g, (_, key: string) => escape_xml(Plyk.Msg[key] ?? ''));

/** Block type -> its element in the toolbox, in the language shown. */
export const get_block_xml_map = (): Map<string, string> =>
  new Map(
    [...contents].map(([type, content]): [string, string] => [
      type,
      `<block type="${type === WITHOUT_ELSE ? 'controls_if' : type}">${in_language(content)}</block>`,
    ]),
  );
