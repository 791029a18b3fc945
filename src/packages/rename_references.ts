import { escape_xml } from '#app/utils/texts.ts';
import type { ActorRecord } from '#document/project_document.ts';
import { rename_in_block_json } from '#document/references/block_data_references.ts';

/** Shadows are stored as XML too: it comes back when a block is pulled off them. */
const SHADOW_REFERENCE = /(<field\b[^>]*\sname="(?:VAR|style_id)"[^>]*>)([^<]*)/g;

/** Makes the scripts of the actors name another element, in place. */
export function rename_references(
  actors: ActorRecord[],
  old_id: string,
  id: string,
  kind: 'actor' | 'style' | 'variable',
) {
  const old_text = escape_xml(old_id);
  const renamed = (field: string, tag: string, text: string) => (text === old_text ? tag + escape_xml(id) : field);
  for (const { block_data_json } of actors) {
    rename_in_block_json(block_data_json, old_id, id, kind);
    for (const { shadows } of Object.values(block_data_json.blocks)) {
      for (const [input, xml] of Object.entries(shadows)) {
        if (xml?.includes(old_text)) shadows[input] = xml.replace(SHADOW_REFERENCE, renamed);
      }
    }
  }
}
