import { z } from 'zod';
import { type Database, transaction } from '../database.ts';
import { refusal } from '../input.ts';
import type { ServiceContext } from '../service.ts';
import { is_uploaded } from '../uploads/uploads.ts';
import { is_member, member_work } from './work_members.ts';
import { add_version, type Work } from './work_store.ts';

export const work_id = z.union([z.string(), z.number()]).transform(String);
export const work_name = z.string().max(200);

/** What an editor sends of a work whose document it has uploaded. */
export const saved_work = {
  work_id: work_id.nullish(),
  name: work_name,
  work_url: z.string(),
  preview: z.string().max(2000).default(''),
  orientation: z.int(),
  sample_id: work_id.default(''),
  version: z.string().max(20),
  work_source_label: z.int(),
  parent_id: work_id.nullish(),
  save_type: z.int(),
  /** Earlier versions of the work that were sent without an answer. */
  unanswered_urls: z.array(z.string()).default([]),
};
type SavedWork = z.infer<z.ZodObject<typeof saved_work>>;

type Version = { id: number; work_id: number };

/** A sample, or a work that this database has never seen, is saved as a new work. */
const known_work = (db: Database, work_id: string | number, user_id: number) =>
  db.get('select 1 from works where id = ?', work_id) ? member_work(db, work_id, user_id) : undefined;

function add_work(db: Database, user_id: number, { sample_id, work_source_label, parent_id }: SavedWork) {
  const insert = 'insert into works(user_id, sample_id, work_source_label, parent_id) values(?, ?, ?, ?)';
  return Number(db.run(insert, [user_id, sample_id, work_source_label, parent_id ?? null]).lastInsertRowid);
}

/** A work that is saved again comes back from the recycle bin. Only its author names it. */
function update_work(db: Database, id: number, user_id: number, saved: SavedWork, work?: Work) {
  const name = work && work.user_id !== user_id ? work.name : saved.name;
  const preview = saved.preview || (work?.preview ?? '');
  db.run(
    'update works set name = ?, preview = ?, orientation = ?, version = ?, updated_at = ?, deleted_at = null where id = ?',
    [name, preview, saved.orientation, saved.version, Date.now(), id],
  );
}

/**
 * Stores the document as the newest version of its work, or of a new one. `replaced_url` is the version before, if it is
 * this user's: by it an editor can tell that they have saved the work in another window since. `is_coll_work` tells one
 * that has it as theirs alone that it opens from the shared document now.
 */
export function save_work({ db, url }: Pick<ServiceContext, 'db' | 'url'>, user_id: number, saved: SavedWork) {
  const find_version = (document_url: string) =>
    db.get(
      `select v.id, work_id from work_versions v join works on works.id = work_id
       where url = ? and v.user_id = ? and deleted_at is null`,
      [document_url, user_id],
    ) as Version | null;
  const late_urls = saved.unanswered_urls.filter((late_url) => is_uploaded(db, url, late_url));
  const asked_id = saved.work_id ?? late_urls.map(find_version).find(Boolean)?.work_id;
  const work = asked_id ? known_work(db, asked_id, user_id) : undefined;
  // A shared work would come back with the document that its editors had, and not with this one.
  if (work?.deleted_at && is_member(db, work.id, user_id)) throw refusal(422, '40204007');
  if (!is_uploaded(db, url, saved.work_url)) throw refusal(422, '40204012');

  function store(): Version {
    const work_id = work?.id ?? add_work(db, user_id, saved);
    update_work(db, work_id, user_id, saved, work);
    const add = (document_url: string) => add_version(db, { ...saved, work_id, user_id, url: document_url });
    // One that is still on its way must not come on top.
    for (const late_url of late_urls) if (!find_version(late_url)) add(late_url);
    return { id: Number(add(saved.work_url).lastInsertRowid), work_id };
  }
  // A request whose answer got lost comes again. That must make no second work, and gets the same answer.
  const stored = find_version(saved.work_url);
  const is_repeated = stored && stored.work_id === (work?.id ?? stored.work_id);
  const version = is_repeated ? stored : transaction(db, store);

  const before = db.get(
    `select url, user_id from work_versions
     where work_id = ? and id < ? and url not in (select value from json_each(?)) order by id desc limit 1`,
    [version.work_id, version.id, JSON.stringify(late_urls)],
  );
  return {
    id: version.work_id,
    replaced_url: before?.user_id === user_id ? before.url : undefined,
    is_coll_work: is_member(db, version.work_id, user_id),
  };
}
