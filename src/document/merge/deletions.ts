import { add_in_order, is_id_list, is_map, is_record_list, merge_lists } from '#coll';
import type { ProjectDocument } from '../project_document.ts';
import { are_alike } from './merge_scripts.ts';
import { follow_deletions, type Versions } from './references.ts';

const entities_in = ({ theatre }: ProjectDocument) => ({ ...theatre.scenes, ...theatre.actors });

/** What comes and goes with an actor or a scene, itself included. */
function belongings(doc: ProjectDocument, id: string): string[] {
  const { scenes, actors, groups } = doc.theatre;
  const variables = Object.values(doc.variables).filter(({ current_entity }) => current_entity === id);
  const around = Object.values(groups).filter((group) => group.scene === id || group.actors.includes(id));
  const inside = Object.values(actors).filter(({ scene }) => scene === id);
  return [
    id,
    ...((scenes[id] ?? actors[id])?.styles ?? []),
    ...[...variables, ...around].map((record) => record.id),
    ...inside.flatMap((actor) => belongings(doc, actor.id)),
  ];
}

/**
 * What `one` has deleted and `other` has gone on with: with its scripts, its drawings, a list, a new variable of its own, or
 * new actors in a scene. Whoever has only placed or named it has not.
 */
function find_resumed(base: ProjectDocument, one: ProjectDocument, other: ProjectDocument): string[] {
  const { theatre, variables } = base;
  const is_deleted = (kind: 'scenes' | 'actors' | 'styles', id = '') =>
    id in theatre[kind] && !(id in one.theatre[kind]) && id in other.theatre[kind];
  const is_drawn = (id: string) => other.theatre.styles[id]?.url !== theatre.styles[id]?.url;
  const before = entities_in(base);
  // An actor that comes back may wear a costume that was left behind.
  const worn = Object.values(entities_in(other)).flatMap(({ id, styles }) => (id in before ? [] : styles));

  const filled_lists = Object.values(other.variables).filter(
    ({ id, value }) =>
      id in variables && !(id in one.variables) && Array.isArray(value) && value !== variables[id]?.value,
  );
  const new_variables = Object.values(other.variables).filter(({ id }) => !(id in variables));
  const has_own = (id: string) => [...filled_lists, ...new_variables].some((own) => own.current_entity === id);

  const scenes = Object.values(other.theatre.scenes).filter(({ id }) => is_deleted('scenes', id));
  const actors = Object.values(other.theatre.actors).filter(
    ({ id, scene }) => is_deleted('actors', id) || is_deleted('scenes', scene),
  );
  const entities = [...scenes, ...actors].filter(({ id, styles, block_data_json }) => {
    const old = before[id];
    return !old || styles.some(is_drawn) || has_own(id) || !are_alike(old.block_data_json, block_data_json);
  });
  const needed = entities.flatMap((entity) => ('scene' in entity ? [entity.id, entity.scene] : entity.id));
  return [
    ...needed
      .filter((id) => is_deleted('scenes', id) || is_deleted('actors', id))
      .flatMap((id) => belongings(base, id)),
    ...Object.keys(other.theatre.styles).filter(
      (id) => is_deleted('styles', id) && (is_drawn(id) || worn.includes(id)),
    ),
    ...filled_lists.map(({ id }) => id),
    ...other.midimusic.flatMap(([id, { data }]) => {
      const old = base.midimusic.find(([old_id]) => old_id === id)?.[1];
      return old && old.data !== data && !one.midimusic.some(([left_id]) => left_id === id) ? id : [];
    }),
  ];
}

/** Two may each have deleted one of the last two scenes, or of the last two costumes of an actor: one stays. */
function find_last({ base, mine, theirs }: Versions): string[] {
  const last_of = (before: string[], own: string[], others: string[]) =>
    merge_lists(before, own, others).length > 0 ? [] : others.slice(0, 1);
  const scenes = last_of(base.theatre.scenes_order, mine.theatre.scenes_order, theirs.theatre.scenes_order);
  const [old, own] = [entities_in(base), entities_in(mine)];
  const costumes = Object.values(entities_in(theirs)).flatMap(({ id, styles }) =>
    own[id] ? last_of(old[id]?.styles ?? [], own[id].styles, styles) : [],
  );
  return [...scenes.flatMap((id) => belongings(base, id)), ...costumes];
}

/** Puts these back into a later state, where they stood. */
function restore<T>(base: T, now: T, ids: ReadonlySet<string>): T {
  if (base === now) return now;
  if (is_id_list(base) && is_id_list(now)) {
    const missing = base.filter((id) => ids.has(id) && !now.includes(id));
    return missing.length === 0 ? now : (add_in_order(now, missing, base) as T);
  }
  if (is_record_list(base) && is_record_list(now)) {
    const records = new Map([...base, ...now]);
    const order = restore([...new Map(base).keys()], [...new Map(now).keys()], ids);
    return order.map((id) => [id, records.get(id)]) as T;
  }
  if (!is_map(base) || !is_map(now)) return now;
  const entries = Object.entries(base).flatMap(([key, value]) => {
    if (key in now) return key === 'block_data_json' ? [] : [[key, restore(value, now[key], ids)]];
    return ids.has(key) ? [[key, value]] : [];
  });
  return { ...now, ...Object.fromEntries(entries) };
}

/**
 * Lets deletions stand, with all that names what is gone, unless the other has gone on with it. Tells whether the user has
 * deleted in vain.
 */
export function settle_deletions(versions: Versions) {
  const settled = follow_deletions(versions, new Set());
  if (settled === versions) return { settled, is_in_vain: false };
  const { base, mine, theirs } = settled;
  const mine_back = new Set([...find_resumed(base, mine, theirs), ...find_last(versions)]);
  const theirs_back = new Set(find_resumed(base, theirs, mine));
  if (mine_back.size + theirs_back.size === 0) return { settled, is_in_vain: false };
  const restored = {
    base: versions.base,
    mine: restore(versions.base, versions.mine, mine_back),
    theirs: restore(versions.base, versions.theirs, theirs_back),
  };
  const back = new Set([...mine_back, ...theirs_back]);
  return { settled: follow_deletions(restored, back), is_in_vain: mine_back.size > 0 };
}
