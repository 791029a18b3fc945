/**
 * How two edits become one. `base` is the last state that both had, `mine` what this user has made of it, and `theirs`
 * what everybody else has:
 *
 * 1. Deletions stand, unless the other has gone on with what is deleted.
 * 2. Functions get their names and parameters, and calls follow them in each version: that is nobody's edit.
 * 3. Then each value comes from whoever has changed it: key by key, id by id, script by script. If both have, theirs stays.
 * 4. New things of one name get two names, new sprites at one place two places, and of a drawing or a piece of music both
 *    versions stay.
 *
 * Every edit comes through here, whether it took a moment to arrive or a day.
 */
import type { Path } from 'ot-json1';
import {
  apply_ops,
  changes_by_key,
  consistent_theatre,
  format_op_path,
  is_id_list,
  is_map,
  is_record_list,
  is_same,
  merge_items,
  merge_lists,
} from '#coll';
import type { BlockDataJson } from '#plyk';
import { places_apart } from '../entities/places_apart.ts';
import type { Point, ProjectDocument } from '../project_document.ts';
import { settle_deletions } from './deletions.ts';
import { with_same_functions } from './functions.ts';
import { lost_drawings } from './lost_drawings.ts';
import { lost_pieces } from './lost_pieces.ts';
import { merge_scripts } from './merge_scripts.ts';
import { is_chosen, names_apart } from './names_apart.ts';

/** What of the user's own edits had to give way: work that would have to be done again, or a value at most. */
export type Lost = 'nothing' | 'values' | 'work';

export const more_of = (a: Lost, b: Lost) => (a === 'work' || b === 'nothing' ? a : b);

/** Who is where is no edit. */
const has_edits = (base: ProjectDocument, mine: ProjectDocument) =>
  (Object.keys({ ...base, ...mine }) as (keyof ProjectDocument)[]).some(
    (key) => key !== 'extra' && mine[key] !== base[key],
  );

export function merge(
  base: ProjectDocument,
  mine: ProjectDocument,
  theirs: ProjectDocument,
): { merged: ProjectDocument; lost: Lost } {
  if (mine === base || mine === theirs) return { merged: theirs, lost: 'nothing' };
  if (theirs === base) return { merged: mine, lost: 'nothing' };
  const only_edited = !has_edits(base, mine) ? theirs : !has_edits(base, theirs) ? mine : undefined;
  if (only_edited) {
    const extra = join(base.extra, mine.extra, theirs.extra, ['extra'], () => {}) as ProjectDocument['extra'];
    return { merged: { ...only_edited, extra }, lost: 'nothing' };
  }
  const { agreed, settle } = with_same_functions({ base, mine, theirs });
  const { settled, is_in_vain } = settle_deletions(agreed);
  let lost: Lost = is_in_vain ? 'values' : 'nothing';
  const joined = join(settled.base, settled.mine, settled.theirs, [], (what) => {
    lost = more_of(lost, what);
  }) as ProjectDocument;
  const sound = settle({ ...joined, theatre: consistent_theatre(joined.theatre) });
  const added = [lost_drawings, lost_pieces, names_apart, places_apart].flatMap((find) => find(base, mine, sound));
  return { merged: apply_ops(sound, added), lost };
}

type Container = Record<string, unknown>;
type Lose = (what: Lost) => void;

/** Where things are, and what is selected: the user sees where it ends up. */
const PLACE = /(^|\/)(x|y|position|offset|workspace_offset|current_\w+)$/;

/** What a new drawing changes together. */
const PICTURE = ['url', 'cdn_url', 'pivot', 'rotate_center', 'rotate_center_painter'];

function join(base: unknown, mine: unknown, theirs: unknown, path: Path, lose: Lose): unknown {
  if (mine === base || mine === theirs) return theirs;
  if (theirs === base) return mine;
  if (mine === undefined || theirs === undefined) return undefined;
  const old = base ?? (Array.isArray(mine) ? [] : {});
  const is_filled_list = format_op_path(path) === 'variables/:id/value';
  if (is_filled_list && Array.isArray(old) && Array.isArray(mine) && Array.isArray(theirs))
    return merge_items(old, mine, theirs);
  // Several people may have added the same message, which then stands there as often.
  if (path[0] === 'broadcasts' && Array.isArray(old) && Array.isArray(mine) && Array.isArray(theirs))
    return merge_lists(old, mine, theirs);
  if (is_map(old) && is_map(mine) && is_map(theirs)) {
    if (path[3] === 'block_data_json') return join_scripts(old, mine, theirs, lose);
    if (path[1] === 'styles' && path.length === 3) return join_styles(old, mine, theirs, path, lose);
    if (changes_by_key(path)) return join_keys(old, mine, theirs, path, lose);
  }
  if (is_id_list(old) && is_id_list(mine) && is_id_list(theirs)) return merge_lists(old, mine, theirs);
  if (is_record_list(old) && is_record_list(mine) && is_record_list(theirs)) {
    const [before, own, others] = [new Map(old), new Map(mine), new Map(theirs)];
    const ids = merge_lists([...before.keys()], [...own.keys()], [...others.keys()]);
    return ids.map((id) => [id, join(before.get(id), own.get(id), others.get(id), [...path, 0, 1], lose)]);
  }
  return join_whole(base, mine, theirs, path, lose);
}

function join_keys(base: Container, mine: Container, theirs: Container, path: Path, lose: Lose) {
  const merged: Container = {};
  for (const key of Object.keys({ ...theirs, ...mine })) {
    const value = join(base[key], mine[key], theirs[key], [...path, key], lose);
    if (value !== undefined) merged[key] = value;
  }
  return merged;
}

function join_whole(base: unknown, mine: unknown, theirs: unknown, path: Path, lose: Lose) {
  if (is_same(mine, base) || is_same(mine, theirs)) return theirs;
  if (is_same(theirs, base)) return mine;
  const place = format_op_path(path);
  if (place.endsWith('name') && is_chosen(base, mine, theirs)) return mine;
  // Of music, both versions stay.
  if (PLACE.test(place) || path[0] === 'midimusic') return theirs;
  lose('values');
  return theirs;
}

type Picture = Container & { rotate_center: Point };

/** Whoever moves the centre of a sprite moves that of all its costumes: what somebody else draws meanwhile follows. */
function follow_centre(drawn: Picture, { rotate_center: from }: Picture, { rotate_center: to }: Picture): Picture {
  const { x, y } = drawn.rotate_center;
  return { ...drawn, rotate_center: { x: x + (to.x - from.x), y: y + (to.y - from.y) } };
}

function join_pictures(base: Picture, mine: Picture, theirs: Picture, path: Path, lose: Lose) {
  const [is_mine, is_theirs] = [mine, theirs].map(({ url }) => url !== base.url);
  // Of two drawings, `lost_drawings` keeps both.
  const lost = !is_mine ? 'values' : mine.url ? 'nothing' : 'work';
  if (is_mine === is_theirs) return join_whole(base, mine, theirs, path, () => lose(lost));
  return is_mine ? follow_centre(mine, base, theirs) : follow_centre(theirs, base, mine);
}

function join_styles(base: Container, mine: Container, theirs: Container, path: Path, lose: Lose) {
  const picture_of = (style: Container) => Object.fromEntries(PICTURE.map((key) => [key, style[key]])) as Picture;
  const picture = join_pictures(picture_of(base), picture_of(mine), picture_of(theirs), path, lose) as Picture;
  return join_keys({ ...base, ...picture }, { ...mine, ...picture }, { ...theirs, ...picture }, path, lose);
}

function join_scripts(base: Container, mine: Container, theirs: Container, lose: Lose) {
  const empty: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  const [old = empty, own = empty, others = empty] = [base, mine, theirs].map((scripts) => ({ ...empty, ...scripts }));
  const { merged, lost } = merge_scripts(old, own, others);
  lose(lost);
  return merged;
}
