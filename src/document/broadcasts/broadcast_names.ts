import type { BlockDataJson } from '#plyk';

/** The broadcast names that scripts send and wait for, in block order. */
export const names_in_scripts = (scripts: BlockDataJson): string[] => [
  ...new Set(
    Object.values(scripts.blocks).flatMap(({ type, fields }) =>
      type === 'broadcast_input' && fields.MESSAGE ? fields.MESSAGE : [],
    ),
  ),
];

/** The same of blocks that are about to be pasted. */
export const names_in_xml = (blocks: Element): string[] => [
  ...new Set(
    [...blocks.getElementsByTagName('field')]
      .filter((field) => field.getAttribute('name') === 'MESSAGE')
      .flatMap((field) => field.textContent || []),
  ),
];
