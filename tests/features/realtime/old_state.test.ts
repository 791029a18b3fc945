import type { JSONOpList } from 'ot-json1';
import { expect, test } from 'vitest';
import { create_document_tables, SharedDocument } from '../../../services/collaboration/shared_document.ts';
import { Database } from '../../../services/database.ts';
import { project } from './every_cut/edits.ts';

const add_messages = (count: number) =>
  Array.from({ length: count }, (_, i): JSONOpList => ['broadcasts', 'scene', 0, { i: `message ${i}` }]);

test('thousands of edits of an old state must be made on the newest, as they would hold up everybody', () => {
  const db = new Database(':memory:');
  create_document_tables(db);
  const work = new SharedDocument(db, 1);
  work.replace({ ...project, broadcasts: { scene: [] } });
  work.submit(1, 0, add_messages(2000));
  const in_one: JSONOpList = [
    'broadcasts',
    'scene',
    ...Array.from({ length: 2000 }, (_, i): JSONOpList => [i, { i: '' }]),
  ];
  for (const late of [add_messages(2000), [in_one]])
    expect(() => work.submit(2, 0, late)).toThrow('Too much has changed');
  expect(work.submit(2, work.revision, add_messages(2000)).ops).toHaveLength(2000);
});
