import { isDeepStrictEqual } from 'node:util';
import { type Database, transaction } from '../database.ts';
import { read_document, type StoreContext, store_now } from '../uploads/uploads.ts';
import { add_version, type Work } from '../works/work_store.ts';
import type { SharedProject } from './document_shape.ts';
import { to_file } from './shared_document.ts';

/** An automatic save, as the editor calls it. */
const AUTO = 2;

/** Whether a shared work has edits that no version in its history has. Is known after a restart, too. */
export const is_unsaved = (db: Database, work_id: number) =>
  db.get('select 1 from unsaved_works where work_id = ?', work_id) !== null;

export const mark_as_unsaved = (db: Database, work_id: number) =>
  db.run('insert or ignore into unsaved_works values(?)', work_id);

export const mark_as_saved = (db: Database, work_id: number) =>
  db.run('delete from unsaved_works where work_id = ?', work_id);

/** A number that grows with every version of the work. */
export const newest_version = (db: Database, work_id: number) =>
  Number(db.get('select max(id) as id from work_versions where work_id = ?', work_id)?.id ?? 0);

const without = (key: string, records: Record<string, object>) =>
  Object.fromEntries(Object.entries(records).map(([id, record]) => [id, { ...record, [key]: undefined }]));

/**
 * Without what an editor notes in a saved file beside the project: where the work comes from, who looks at what, and a
 * sound's URL a second time. Nor do the lists of messages count, which every run tidies.
 */
function content_of(file: string) {
  const { extra, work_source_label, velmora_value, sample_id, broadcasts, audio, theatre, ...content } =
    JSON.parse(file);
  const { current_entity, current_scene, ...stage } = theatre;
  const scenes = without('workspace_offset', stage.scenes);
  const actors = without('workspace_offset', stage.actors);
  return { ...content, audio: without('url', audio), theatre: { ...stage, scenes, actors } };
}

/** Whether whoever saved last has saved all of this. When in doubt, they have not. */
function is_newest_version(context: StoreContext, work_id: number, file: Buffer) {
  const newest = context.db.get('select url from work_versions where work_id = ? order by id desc limit 1', work_id);
  try {
    return isDeepStrictEqual(content_of(read_document(context, String(newest?.url))), content_of(String(file)));
  } catch {
    return false;
  }
}

/** Puts the shared document into the work's history, where no editor is left to save it. */
export function save_version(context: StoreContext, work_id: number, user_id: number, doc: SharedProject) {
  const { db } = context;
  const file = to_file(doc);
  if (is_newest_version(context, work_id, file)) return void mark_as_saved(db, work_id);
  const url = store_now(context, user_id, file);
  const { name, version } = db.get('select name, version from works where id = ?', work_id) as Work;
  transaction(db, () => {
    add_version(db, { work_id, user_id, url, name, version, save_type: AUTO });
    db.run('update works set updated_at = ? where id = ?', [Date.now(), work_id]);
    mark_as_saved(db, work_id);
  });
}
