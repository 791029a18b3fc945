import { v4 as new_id } from 'uuid';
import { update_values } from '#coll';
import { map_values } from '../builders/map_values.ts';
import type { ActorRecord, SceneRecord, TheatreRecord } from '../project_document.ts';
import { with_new_ids } from '../references/block_data_references.ts';

/**
 * A style belongs to one actor or scene: it is drawn on, moved and deleted with its owner. Files may list one for several,
 * as of old they shared collections; the first keeps it, and each other gets a copy, which its scripts name.
 */
export function styles_apart(theatre: TheatreRecord): TheatreRecord {
  const styles = { ...theatre.styles };
  const owned = new Set<string>();
  function with_own_styles<E extends ActorRecord | SceneRecord>(entity: E): E {
    const copies = new Map<string, string>();
    for (const id of entity.styles) {
      const style = theatre.styles[id];
      if (style && owned.has(id)) {
        const copy = { ...style, id: new_id() };
        styles[copy.id] = copy;
        copies.set(id, copy.id);
      }
      owned.add(id);
    }
    if (copies.size === 0) return entity;
    const own_id = (id: string) => copies.get(id) ?? id;
    const { blocks, ...scripts } = entity.block_data_json;
    return {
      ...entity,
      styles: entity.styles.map(own_id),
      current_style_id: own_id(entity.current_style_id),
      block_data_json: { ...scripts, blocks: update_values(blocks, (block) => with_new_ids(block, 'style', own_id)) },
    };
  }
  const scenes = map_values(theatre.scenes, with_own_styles);
  return { ...theatre, scenes, actors: map_values(theatre.actors, with_own_styles), styles };
}
