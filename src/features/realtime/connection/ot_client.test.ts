// Scripts are searched for what their blocks name.
import '#blocks/definitions/block_definitions.ts';
import type { Doc, JSONOpList } from 'ot-json1';
import { expect, test } from 'vitest';
import { AckCode, apply_ops } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { PROCEDURE_BLOCK_TYPES } from '#plyk';
import { OtClient } from './ot_client.ts';

const BLOCKS = ['theatre', 'actors', MASCOT, 'block_data_json', 'blocks'];
const add_block = (id: string): JSONOpList => [...BLOCKS, id, { i: { id, type: 'wait', fields: {}, shadows: {} } }];
const write = (id: string, i: string): JSONOpList => [...BLOCKS, id, 'fields', { r: true, i: { NUM: i } }];
const rename = (i: string): JSONOpList => ['project_name', { r: true, i }];
const base = apply_ops({ ...open_project(), toolbox_order: [] as string[] }, [add_block('old'), add_block('other')]);
const holds_no_lock = () => false;
const mark = (i: string): JSONOpList => ['toolbox_order', 0, { i }];

/** An editor that shows everything at once. */
function start() {
  const client = new OtClient(base, 0, base);
  const editor = {
    client,
    doc: base,
    follow() {
      editor.doc = apply_ops(editor.doc, client.next_change(false));
      expect(editor.doc).toEqual(client.document);
    },
    edit(op: JSONOpList, lock?: string) {
      editor.doc = apply_ops(editor.doc, [op]);
      client.applyClient({ ops: [op], lock });
      return client.next_message();
    },
    relay(...ops: JSONOpList[]) {
      client.applyServer({ op: [ops] }, holds_no_lock);
      editor.follow();
    },
    answer(code: number, length: number) {
      client.serverAck({ code, length });
      editor.follow();
      return client.next_message();
    },
  };
  return editor;
}

const number_on = ({ theatre }: ProjectDocument, id: string) =>
  theatre.actors[MASCOT]?.block_data_json.blocks[id]?.fields.NUM;

test('scripts that a co-editor held go out again, unless others have changed the same; at last without a lock', () => {
  const editor = start();
  expect(editor.edit(write('old', 'mine'), MASCOT)).toMatchObject({ revision: 0, lock: MASCOT, is_brief: false });
  editor.edit(write('other', 'mine'), MASCOT);
  editor.edit(rename('Ours'));
  editor.relay(write('old', 'theirs'), add_block('theirs'));
  const second = editor.answer(AckCode.WorkspaceReplaced, 0);
  expect(second).toMatchObject({ revision: 2, lock: MASCOT, is_brief: true });
  expect(second?.ops).toHaveLength(2);
  const third = editor.answer(AckCode.WorkspaceReplaced, 1);
  expect(third).toMatchObject({ revision: 3, lock: undefined });
  expect(third?.ops).toHaveLength(1);
  expect(editor.answer(AckCode.Ok, 1)).toBeUndefined();
  expect(['old', 'other'].map((id) => number_on(editor.doc, id))).toEqual(['theirs', 'mine']);
  expect(editor.doc.project_name).toBe('Ours');
});

test('a function frees its name before another one has it, in whatever scripts they are', () => {
  const editor = start();
  const in_scene: JSONOpList = ['theatre', 'scenes', SCENE, 'block_data_json', 'blocks', 'function'];
  editor.relay([...in_scene, function_named('function', 'jump')]);
  editor.edit(mark('under way'));
  editor.edit([...BLOCKS, 'heir', function_named('heir', 'jump')], MASCOT);
  editor.edit([...in_scene, { r: true }], SCENE);
  expect(editor.answer(AckCode.Ok, 1)).toMatchObject({ lock: SCENE });
  expect(editor.answer(AckCode.Ok, 1)).toMatchObject({ lock: MASCOT });
});

test('a workspace whose edits never end keeps no other one waiting', () => {
  const editor = start();
  editor.edit(mark('under way'));
  editor.edit(write('old', 'first'), MASCOT);
  editor.edit(['theatre', 'scenes', SCENE, 'block_data_json', 'blocks', 'new', { i: { id: 'new' } }], SCENE);
  expect(editor.answer(AckCode.Ok, 1)).toMatchObject({ lock: MASCOT });
  editor.edit(write('old', 'second'), MASCOT);
  expect(editor.answer(AckCode.Ok, 1)).toMatchObject({ lock: SCENE });
  expect(editor.answer(AckCode.Ok, 1)).toMatchObject({ lock: MASCOT });
});

const function_named = (id: string, NAME: string) => ({
  i: { id, type: PROCEDURE_BLOCK_TYPES.DEF, fields: { NAME }, shadows: {} },
});

test.each<[string, (id: string) => JSONOpList, JSONOpList, (doc: ProjectDocument) => unknown]>([
  [
    'function',
    (id) => [...BLOCKS, id, function_named(id, 'new')],
    [...BLOCKS, 'mine', 'fields', 'NAME', { r: true, i: 'level2' }],
    ({ theatre }) => theatre.actors[MASCOT]?.block_data_json.blocks.mine?.fields.NAME,
  ],
  [
    'sprite',
    (id) => ['theatre', 'actors', id, { i: { ...base.theatre.actors[MASCOT], id, name: 'level1' } as never }],
    ['theatre', 'actors', 'mine', 'name', { r: true, i: 'level2' }],
    ({ theatre }) => theatre.actors.mine?.name,
  ],
])('a %s keeps the name that it gets while its first one meets that of a friend', (_, make, rename, name_in) => {
  const editor = start();
  editor.edit(make('mine'));
  editor.edit(rename);
  editor.relay(make('theirs'));
  expect(name_in(editor.doc)).toBe('level2');
});

test('while a program runs, a function and its call get a new name as one edit, though each comes alone', () => {
  const block = (id: string, type: string): JSONOpList => [
    ...BLOCKS,
    id,
    { i: { id, type, fields: { NAME: 'jump' }, shadows: {}, mutation: '' } },
  ];
  const name = (id: string): JSONOpList => [...BLOCKS, id, 'fields', 'NAME', { r: true, i: 'hop' }];
  const editor = start();
  editor.relay(block('function', PROCEDURE_BLOCK_TYPES.DEF), block('call', PROCEDURE_BLOCK_TYPES.CALL_NORETURN));
  editor.client.applyServer({ op: [[name('function'), name('call')]] }, holds_no_lock);
  for (const id of ['call', 'function']) editor.client.applyClient({ ops: [name(id)] });
  const { call } = editor.client.document.theatre.actors[MASCOT]?.block_data_json.blocks ?? {};
  expect(call).toMatchObject({ fields: { NAME: 'hop' } });
});

test('an edit of others that changes nothing counts in the revision', () => {
  const editor = start();
  editor.client.applyServer({ op: [[null], [null, mark('theirs')]] }, holds_no_lock);
  editor.follow();
  expect(editor.edit(mark('mine'))?.revision).toBe(3);
  expect(editor.doc.toolbox_order).toEqual(['mine', 'theirs']);
});

test('a later edit of the same value counts, not the one under way', () => {
  const editor = start();
  editor.edit(rename('first'));
  editor.edit(rename('second'));
  editor.relay(mark('theirs'));
  expect(editor.answer(AckCode.Ok, 1)?.ops).toEqual([rename('second')]);
  expect(editor.doc.project_name).toBe('second');
});

test('what has met on the server is not taken back: two who do so at the same moment would never end', () => {
  const editor = start();
  editor.edit(write('old', 'mine'));
  editor.relay([...BLOCKS, 'old', 'comment', { i: 'theirs' }]);
  expect(editor.answer(AckCode.Ok, 1)).toBeUndefined();
  expect(editor.doc.theatre.actors[MASCOT]?.block_data_json.blocks.old).toMatchObject({
    fields: { NUM: 'mine' },
    comment: 'theirs',
  });
});

test('what a friend types stays, though it meets a deletion that the user has taken back', () => {
  const editor = start();
  editor.edit(mark('under way'));
  editor.edit(write('other', 'mine'));
  editor.edit([...BLOCKS, 'old', { r: true }]);
  expect(editor.answer(AckCode.Ok, 1)?.ops).toHaveLength(2);
  editor.edit(add_block('old'));
  editor.relay(write('old', 'theirs'));
  editor.answer(AckCode.Ok, 2);
  expect(['old', 'other'].map((id) => number_on(editor.doc, id))).toEqual(['theirs', 'mine']);
});

/** What the server has when the user is back, and what it tells of the message with the first mark. */
test.each<[string, JSONOpList[], (id: string) => { id: string; code: number } | null | undefined, string[]]>([
  ['has arrived', [mark('first')], (id) => ({ id, code: AckCode.Ok }), ['first', 'second']],
  ['has arrived, and a friend has taken it back', [], (id) => ({ id, code: AckCode.Ok }), ['second']],
  ['is lost', [mark('theirs')], () => null, ['first', 'second', 'theirs']],
  ['has arrived, which no one tells', [mark('first')], () => undefined, ['first', 'second']],
  ['is lost, which no one tells', [], () => undefined, ['first', 'second']],
])('the connection breaks, and the message under way %s', (_, done, answer, marks) => {
  const editor = start();
  const { id = '' } = editor.edit(mark('first')) ?? {};
  editor.edit(mark('second'));
  editor.client.disconnect();
  const doc = JSON.parse(JSON.stringify(apply_ops(base as unknown as Doc, done)));
  editor.client.rejoin({ revision: 7, doc, last_answer: answer(id) });
  editor.follow();
  expect([...editor.doc.toolbox_order].sort()).toEqual(marks);
  expect(editor.client.next_message()?.revision).toBe(7);
});

test('a friend may have gone on with what had arrived before the connection broke', () => {
  const editor = start();
  const { id = '' } = editor.edit(write('old', 'mine')) ?? {};
  const doc = apply_ops(base, [write('old', 'theirs')]);
  editor.client.rejoin({ revision: 2, doc, last_answer: { id, code: AckCode.Ok } });
  editor.follow();
  expect([number_on(editor.doc, 'old'), editor.client.lost]).toEqual(['theirs', 'nothing']);
});

test('while a program runs, the open document stays as it is, and takes edits', () => {
  const editor = start();
  editor.client.applyServer({ op: [[mark('theirs')]] }, holds_no_lock);
  editor.edit(mark('mine'));
  expect(editor.doc.toolbox_order).toEqual(['mine']);
  expect(editor.client.document.toolbox_order.toSorted()).toEqual(['mine', 'theirs']);
  editor.follow();
});

test('the URL of an image goes into the record for which it was made, and not into a later drawing', () => {
  const editor = start();
  const draw = (id: string, url: string): JSONOpList => [
    'theatre',
    'styles',
    id,
    { i: { id, url, name: id } as never },
  ];
  editor.client.applyClient({ ops: [draw('kept', ''), draw('drawn again', '')] });
  const made_for = editor.client.unsent_resources;
  editor.client.applyClient({ ops: [['theatre', 'styles', 'drawn again', 'url', { r: true, i: 'newer' }]] });
  const urls = new Map(['kept', 'drawn again'].map((id) => [id, { url: `first of ${id}`, cdn_url: '' }]));
  expect([...editor.client.add_urls(urls, made_for).keys()]).toEqual(['kept']);
  const { styles } = editor.client.document.theatre;
  expect([styles.kept?.url, styles['drawn again']?.url]).toEqual(['first of kept', 'newer']);
});

test('who paints what a friend has painted, too, is asked only as long as the drawing has no URL', () => {
  const { client } = start();
  const id = Object.keys(base.theatre.styles)[0] ?? '';
  const paint = (url: string): JSONOpList => ['theatre', 'styles', id, 'url', { r: true, i: url }];
  client.applyClient({ ops: [paint('')] });
  client.applyServer({ op: [[paint('theirs')]] }, holds_no_lock);
  expect(client.lost).toBe('work');
  client.forget_lost();
  client.applyClient({ ops: [paint('')] });
  client.add_urls(new Map([[id, { url: 'mine', cdn_url: '' }]]), client.unsent_resources);
  expect(client.lost).toBe('nothing');
});
