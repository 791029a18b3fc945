import { editor_parts } from '../editor_parts.ts';
import type { ActorRecord, SceneRecord, StyleRecord } from '../project_document.ts';
import { style_summary } from '../theatre/theatre_records.ts';
import { add_style_from_url } from './styles.ts';

/** Tells the project's procedures of copied scripts; they rename what the project already has. */
export const with_known_procedures = <R extends ActorRecord | SceneRecord>(entity: R): R => ({
  ...entity,
  block_data_json: editor_parts.procedures?.load_from_json(entity.block_data_json, true) ?? entity.block_data_json,
});

export async function insert_styles(styles: Record<string, StyleRecord>) {
  for (const style of Object.values(styles)) await add_style_from_url(style_summary(style), style.url);
}
