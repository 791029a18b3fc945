/** The results of a search: by scene, then by entity, then one row for the blocks that say the same. */
import type { TheatreRecord } from '#document/project_document.ts';
import type { CandidateBlock } from './candidate_blocks.ts';

/**
 * One row: blocks of one entity with the same displayed text. The colour is that of the first of
 * them, and the ids keep the order of the hits.
 */
export type SearchBlockSet = { entity_id: string; cur_display_text: string; bg_color: string; block_ids: string[] };

/**
 * The entity is an actor or the scene itself, as both have scripts.
 */
export type SearchEntityCard = {
  entity_id: string;
  entity_name: string;
  entity_style_id: string;
  block_sets: SearchBlockSet[];
};

export type SearchScreen = { screen_id: string; screen_name: string; entities: SearchEntityCard[] };

type Theatre = Pick<TheatreRecord, 'scenes_order' | 'scenes' | 'groups' | 'actors'>;

/**
 * Moves an id to the front only if it is in the list: 'b' with a, b, c gives b, a, c, while an
 * unknown id changes nothing.
 */
const with_first = (first: string, ids: string[]) =>
  ids.includes(first) ? [first, ...ids.filter((id) => id !== first)] : ids;

/** What is being edited comes first. Hits of entities that are gone are dropped. */
export function make_screen_list(
  hits: CandidateBlock[],
  { scenes_order, scenes, groups, actors }: Theatre,
  { current_scene, current_entity }: { current_scene: string; current_entity: string },
): SearchScreen[] {
  // Entity id, then displayed text, then row. Maps keep the order of insertion, so rows stand in
  // the order of their first hit. Two blocks 'move [10] steps' around one 'hide' give two rows,
  // the first with two ids.
  const rows = new Map<string, Map<string, SearchBlockSet>>();
  for (const { entity_id, block_id, text_to_be_displayed: cur_display_text, colour: bg_color } of hits) {
    const sets = rows.get(entity_id) ?? new Map<string, SearchBlockSet>();
    const set = sets.get(cur_display_text) ?? { entity_id, cur_display_text, bg_color, block_ids: [] };
    set.block_ids.push(block_id);
    rows.set(entity_id, sets.set(cur_display_text, set));
  }
  const card = (entity_id: string): SearchEntityCard => {
    const { name = '', current_style_id = '' } = scenes[entity_id] ?? actors[entity_id] ?? {};
    // An entity without hits gets an empty card, which map_sets takes out at the end.
    const block_sets = [...(rows.get(entity_id)?.values() ?? [])];
    return { entity_id, entity_name: name, entity_style_id: current_style_id, block_sets };
  };
  const screens = with_first(current_scene, scenes_order).map((screen_id) => {
    const { screen_name = '', group_order = [] } = scenes[screen_id] ?? {};
    // The scene comes before its actors, which follow group by group.
    const ids = [screen_id, ...group_order.flatMap((id) => groups[id]?.actors ?? [])];
    return { screen_id, screen_name, entities: with_first(current_entity, ids).map(card) };
  });
  // Changes no row; it is called for dropping the empty cards and screens.
  return map_sets(screens, (sets) => sets);
}

/** Changes the rows of each card. Cards and screens that are left empty go. */
export const map_sets = (list: SearchScreen[], change: (sets: SearchBlockSet[]) => SearchBlockSet[]) =>
  list
    .map((screen) => ({
      ...screen,
      entities: screen.entities
        .map((card) => ({ ...card, block_sets: change(card.block_sets) }))
        .filter(({ block_sets }) => block_sets.length > 0),
    }))
    .filter(({ entities }) => entities.length > 0);

/**
 * Takes deleted blocks out of the rows of one entity. Rows of other entities stay the same
 * objects, and a row goes with its last block.
 */
export function without_blocks(list: SearchScreen[], entity_id: string, ids: string[]) {
  const gone = new Set(ids);
  const rest = (set: SearchBlockSet) =>
    set.entity_id === entity_id ? { ...set, block_ids: set.block_ids.filter((id) => !gone.has(id)) } : set;
  return map_sets(list, (sets) => sets.map(rest).filter(({ block_ids }) => block_ids.length > 0));
}
