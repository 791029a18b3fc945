import { v4 as new_id } from 'uuid';
import { get_style_url } from '#assets/resources/style_url_registry.ts';
import { type BlockDataJson, Plyk } from '#plyk';
import { filter_values } from '../builders/map_values.ts';
import type { CopyPackage } from '../builders/saved_forms.ts';
import type { ActorRecord, SceneRecord, StyleRecord, VariableRecord } from '../project_document.ts';
import { rename_references_in } from '../references/block_data_references.ts';
import {
  name_giver,
  unique_actor_name,
  unique_group_name,
  unique_scene_name,
  unique_screen_name,
} from './entity_names.ts';

/** Old id -> new id. */
type NewIds = Map<string, string>;

const give_new_ids = (ids: NewIds, records: object) => {
  for (const id of Object.keys(records)) ids.set(id, new_id());
};

const renamed = (ids: NewIds, old_ids: string[]) => old_ids.flatMap((id) => ids.get(id) ?? []);

/** The records under their new ids. */
function rekeyed<R extends { id: string }>(records: Record<string, R>, change: (record: R) => R): Record<string, R> {
  return Object.fromEntries(
    Object.values(records)
      .map(change)
      .map((record) => [record.id, record]),
  );
}

const ENTITY_ID = /(?<![\w-])[\da-z-]{36}(?![\w-])/gi;

/** Scripts that name the new elements wherever they named the old ones. */
function with_new_references(scripts: BlockDataJson, ids: NewIds): BlockDataJson {
  const new_id = (id: string) => ids.get(id) ?? id;
  const renamed_scripts: BlockDataJson = JSON.parse(JSON.stringify(scripts).replace(ENTITY_ID, new_id));
  // An id of another form could be any word: it counts only where a block names an element.
  for (const kind of ['actor', 'group', 'scene', 'style', 'variable'] as const)
    rename_references_in(renamed_scripts, kind, new_id);
  return Plyk.json.reset_element_ids(renamed_scripts);
}

function with_new_identity<R extends ActorRecord | SceneRecord>(entity: R, ids: NewIds): R {
  const styles = renamed(ids, entity.styles);
  return {
    ...entity,
    id: ids.get(entity.id) ?? entity.id,
    styles,
    current_style_id: ids.get(entity.current_style_id) ?? styles[0] ?? '',
    block_data_json: with_new_references(entity.block_data_json, ids),
  };
}

/** A style with the image that belongs to it now: whoever inserts the copy needs it. */
function with_image(style: StyleRecord, id: string): StyleRecord {
  const image = get_style_url(style.id);
  return {
    ...style,
    id,
    url: image?.base64_url || style.base64_url || '',
    cdn_url: image?.cdn_url || style.cdn_url || '',
    pivot: style.rotate_center,
  };
}

const rename_styles = (styles: Record<string, StyleRecord>, ids: NewIds) =>
  rekeyed(styles, (style) => with_image(style, ids.get(style.id) ?? style.id));

const of_new_owner = (variable: VariableRecord, ids: NewIds): VariableRecord => ({
  ...variable,
  current_entity: ids.get(variable.current_entity ?? '') ?? variable.current_entity,
});

function rename_actors(actors: Record<string, ActorRecord>, ids: NewIds) {
  const unique_name = name_giver(unique_actor_name);
  return rekeyed(actors, (actor) => ({
    ...with_new_identity(actor, ids),
    name: unique_name(actor.name),
    scene: ids.get(actor.scene) ?? actor.scene,
  }));
}

/** "Level(3)" is copied as the first free one of "Level", "Level(1)" and so on. */
const copied_screen_name = (name: string) => unique_screen_name(/^(.+)\(\d+\)$/s.exec(name)?.[1] ?? name);

/**
 * Gives a copy an identity of its own: new ids and unique names for all that it holds, and scripts that mean the
 * copy where they meant the original. Global variables are left out; the copy uses the project's.
 */
export function reid_copy_package(copy: CopyPackage): CopyPackage {
  const { scene, actor: actors, groups, styles } = copy.theatre;
  const variables = filter_values(copy.variables, (variable) => !variable.is_global);
  const ids: NewIds = new Map();
  if (scene) ids.set(scene.id, new_id());
  for (const records of [actors, groups, styles, variables]) give_new_ids(ids, records);
  const unique_name = name_giver(unique_group_name);

  return {
    ...copy,
    theatre: {
      ...(scene && {
        scene: {
          ...with_new_identity(scene, ids),
          name: unique_scene_name(scene.name),
          screen_name: copied_screen_name(scene.screen_name),
          actors: renamed(ids, scene.actors ?? []),
          group_order: renamed(ids, scene.group_order),
        },
      }),
      actor: rename_actors(actors, ids),
      groups: rekeyed(groups, (group) => ({
        ...group,
        id: ids.get(group.id) ?? group.id,
        name: group.is_group ? unique_name(group.name) : group.name,
        actors: renamed(ids, group.actors),
        scene: ids.get(group.scene) ?? group.scene,
      })),
      styles: rename_styles(styles, ids),
    },
    variables: rekeyed(variables, (variable) => ({
      ...of_new_owner(variable, ids),
      id: ids.get(variable.id) ?? variable.id,
    })),
  };
}

/** Actors read from package files, on their way into the project. */
type ImportedEntities = {
  theatre: { entity: Record<string, ActorRecord>; styles: Record<string, StyleRecord> };
  variables: Record<string, VariableRecord>;
};

/** Gives imported actors and their styles an identity of their own. Variables keep their ids and follow their owners. */
export function reid_imported_entities<P extends ImportedEntities>(imported: P): P {
  const { entity: entities, styles } = imported.theatre;
  const ids: NewIds = new Map();
  for (const records of [entities, styles]) give_new_ids(ids, records);
  return {
    ...imported,
    theatre: { ...imported.theatre, entity: rename_actors(entities, ids), styles: rename_styles(styles, ids) },
    variables: rekeyed(imported.variables, (variable) => of_new_owner(variable, ids)),
  };
}
