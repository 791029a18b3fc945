import { offline_material_folder } from '#assets/resources/default_resource_images.ts';
import type { BlockDataJson } from '#plyk';
import { editor_parts } from '../editor_parts.ts';
import type { ActorRecord, SceneRecord, StyleRecord } from '../project_document.ts';
import { open_project_signal } from '../project_info.ts';
import { publish_resources } from '../publish_resources.ts';
import { style_summary } from '../theatre/theatre_records.ts';
import { name_giver, unique_actor_name } from './entity_names.ts';
import { free_shift } from './new_actor_place.ts';
import { insert_style, load_style } from './styles.ts';

type Entity = ActorRecord | SceneRecord;
const is_actor = (entity: Entity): entity is ActorRecord => !('group_order' in entity);

/**
 * Receives the scripts of scenes and actors that come into the project together: they call one another's functions, not
 * those of the originals. The result gives each copy its scripts as they are now, and each actor a name that nobody has
 * taken since it was copied. Together they move to where they hide no others.
 */
export function receive_copies(copies: Entity[], scene_id: string): <E extends Entity>(copy: E) => E {
  const parts = copies.map(({ block_data_json }) => block_data_json);
  const scripts: BlockDataJson = {
    blocks: Object.assign({}, ...parts.map(({ blocks }) => blocks)),
    connections: Object.assign({}, ...parts.map(({ connections }) => connections)),
    comments: {},
  };
  const { blocks } = editor_parts.receive_scripts(scripts, scene_id);
  const free_name = name_giver(unique_actor_name);
  const shift = free_shift(scene_id, copies.filter(is_actor));
  return (copy) => {
    const own = Object.entries(copy.block_data_json.blocks).map(([id, block]) => [id, blocks[id] ?? block]);
    const of_actor = is_actor(copy) && { name: free_name(copy.name), x: copy.x + shift, y: copy.y - shift };
    return { ...copy, ...of_actor, block_data_json: { ...copy.block_data_json, blocks: Object.fromEntries(own) } };
  };
}

/** The image of the original is uploaded, unless its URL leads to a file that only this computer has. */
async function load_copy(copy: StyleRecord) {
  const style = await load_style(style_summary(copy), copy.url);
  const url = copy.cdn_url?.includes(offline_material_folder) ? '' : copy.cdn_url;
  return { ...style, url: style.url || url || '' };
}

/** All at once, when all are ready. Rejects when another project is open by then. */
export async function insert_copied_styles(copies: Record<string, StyleRecord>) {
  const project = open_project_signal();
  const styles = await Promise.all(Object.values(copies).map(load_copy));
  await publish_resources(styles);
  if (project.aborted) throw new Error('The project of the copy is closed.');
  for (const style of styles) insert_style(style);
}
