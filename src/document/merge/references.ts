import { map_scripts, update_values } from '#coll';
import type { BlockRecord } from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { rename_in_shadow } from '../references/block_data_references.ts';
import { GONE, get_entity_reference_fields_of, type ReferenceKind } from '../references/entity_reference_fields.ts';

/** The last state that two people both had, and what each of them has made of it. */
export type Versions = { base: ProjectDocument; mine: ProjectDocument; theirs: ProjectDocument };

/** What blocks name by id. */
const records_of: [kind: ReferenceKind, find: (doc: ProjectDocument) => object][] = [
  ['scene', ({ theatre }) => theatre.scenes],
  ['actor', ({ theatre }) => theatre.actors],
  ['group', ({ theatre }) => theatre.groups],
  ['style', ({ theatre }) => theatre.styles],
  ['video', ({ theatre }) => theatre.videos],
  ['variable', ({ variables }) => variables],
  ['cloud_variable', ({ cloud_variables }) => cloud_variables],
  ['audio', ({ audio }) => audio],
  ['midimusic', ({ midimusic }) => Object.fromEntries(midimusic)],
  // Works that have long been co-edited may lack these.
  ['matrix', ({ matrix }) => matrix ?? {}],
  ['model', ({ models }) => models ?? {}],
];

export const map_blocks = (doc: ProjectDocument, change: (block: BlockRecord, entity_id: string) => BlockRecord) =>
  map_scripts(doc, (scripts, entity_id) => {
    const blocks = update_values(scripts.blocks, (block) => change(block, entity_id));
    return blocks === scripts.blocks ? scripts : { ...scripts, blocks };
  });

/** The texts of all fields in the XML of a shadow. */
const SHADOW_TEXT = /(?<=>)[^<]+/g;

/**
 * Has the blocks of all versions say "?" for what either of the two has deleted, and name again what has come `back`: none
 * of that is an edit of these scripts.
 */
export function follow_deletions(versions: Versions, back: ReadonlySet<string>): Versions {
  const { base, mine, theirs } = versions;
  const gone = records_of.flatMap(([kind, find]) => {
    const [own, others] = [find(mine), find(theirs)];
    const ids = new Set(Object.keys(find(base)).filter((id) => !(id in own && id in others)));
    return ids.size === 0 ? [] : [{ kind, ids, fields_of: get_entity_reference_fields_of(kind) }];
  });
  if (gone.length + back.size === 0) return versions;
  const { scenes, actors } = base.theatre;

  function follow(block: BlockRecord, entity_id: string): BlockRecord {
    const old = (scenes[entity_id] ?? actors[entity_id])?.block_data_json.blocks[block.id];
    const fields = update_values(block.fields, (value, name) => {
      const before = old?.fields[name] ?? '';
      if (value === GONE && back.has(before)) return before;
      return gone.some(({ ids, fields_of }) => ids.has(value) && fields_of[block.type]?.includes(name)) ? GONE : value;
    });
    const shadows = update_values(block.shadows, (xml, input) => {
      const before = old?.shadows[input] ?? '';
      if (back.size > 0 && xml === before.replace(SHADOW_TEXT, (text) => (back.has(text) ? GONE : text))) return before;
      return gone
        .filter(({ ids }) => xml.match(SHADOW_TEXT)?.some((text) => ids.has(text)))
        .reduce((text, { kind, ids }) => rename_in_shadow(text, kind, (id) => (ids.has(id) ? GONE : id)), xml);
    });
    return fields === block.fields && shadows === block.shadows ? block : { ...block, fields, shadows };
  }
  return { base: map_blocks(base, follow), mine: map_blocks(mine, follow), theirs: map_blocks(theirs, follow) };
}
