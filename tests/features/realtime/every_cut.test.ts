import type { Doc, JSONOpList } from 'ot-json1';
import { expect, test, vi } from 'vitest';
import { apply_ops } from '#coll';
import type { ActorRecord, ProjectDocument, SceneRecord } from '#document/project_document.ts';
import { block } from '#document/templates/record_defaults.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { Friend, lasting, OneProcess } from './one_process.ts';

const project = { ...open_project(), toolbox_order: [] };
const { actors, groups, scenes } = project.theatre;
// Without large images, the runs are quick.
const style = { ...Object.values(project.theatre.styles)[0], url: '' };
const mascot = { ...actors[MASCOT], styles: [], current_style_id: '' };
project.theatre = {
  ...project.theatre,
  styles: {},
  actors: { [MASCOT]: mascot as unknown as ActorRecord },
  scenes: { [SCENE]: { ...scenes[SCENE], styles: [], current_style_id: '' } as unknown as SceneRecord },
};

const in_scene = (list: string, scene = SCENE): JSONOpList => ['theatre', 'scenes', scene, list];
/** In a list, what arrives twice shows. */
const mark = (text: string): JSONOpList => ['toolbox_order', 0, { i: text }];
const move_to = (x: number): JSONOpList => ['theatre', 'actors', MASCOT, 'x', { r: true, i: x }];
const add_block = (kind: string, entity: string, id: string): JSONOpList => {
  const i = { ...block(), id, type: 'self_go_forward' } as unknown as Doc;
  return ['theatre', kind, entity, 'block_data_json', 'blocks', id, { i }];
};

function add_actor(id: string, scene = SCENE): JSONOpList[] {
  const [style_id, group] = [`${id} style`, `${id} group`];
  const record = { ...mascot, id, scene, styles: [style_id], current_style_id: style_id };
  return [
    ['theatre', 'styles', style_id, { i: { ...style, id: style_id } as unknown as Doc }],
    ['theatre', 'actors', id, { i: record as unknown as Doc }],
    ['theatre', 'groups', group, { i: { ...groups[MASCOT_GROUP], id: group, scene, actors: [id] } as unknown as Doc }],
    [...in_scene('actors', scene), 0, { i: id }],
    [...in_scene('group_order', scene), 0, { i: group }],
  ];
}

/** One in a group of its own. */
function delete_actor({ store }: Friend, id: string): JSONOpList[] {
  const { scenes, groups = {} } = store.getDoc()?.theatre ?? {};
  const { actors = [], group_order = [] } = scenes?.[SCENE] ?? {};
  const group = group_order.find((one) => groups[one]?.actors.includes(id)) ?? '';
  return [
    ...actors.flatMap((one, index): JSONOpList[] => (one === id ? [[...in_scene('actors'), index, { r: true }]] : [])),
    [...in_scene('group_order'), group_order.indexOf(group), { r: true }],
    ['theatre', 'groups', group, { r: true }],
    ['theatre', 'actors', id, { r: true }],
  ];
}

const in_scripts = (...path: string[]): JSONOpList => ['theatre', 'actors', MASCOT, 'block_data_json', ...path];
const write_number = (block_id: string, i: string): JSONOpList => [
  ...in_scripts('blocks', block_id, 'fields', 'NUM'),
  { i },
];
const number_on = (doc: ProjectDocument, block_id: string) =>
  doc.theatre.actors[MASCOT]?.block_data_json.blocks[block_id]?.fields.NUM;
/** Takes a block out of one script and hangs it below a block of another. */
const hang = (id: string, from: string, to: string): JSONOpList[] => [
  [...in_scripts('connections', from, id), { r: true }],
  [...in_scripts('connections', to, id), { i: { type: 'next' } }],
  [...in_scripts('blocks', id, 'parent_id'), { r: true, i: to }],
];

/** Scripts of two blocks, by the id of the first. */
function with_scripts(...ids: string[]) {
  const step = { ...block(), type: 'self_go_forward' };
  const scripts = ids.flatMap((id): JSONOpList[] => [
    [...in_scripts('blocks', id), { i: { ...step, id } as unknown as Doc }],
    [...in_scripts('blocks', `${id} end`), { i: { ...step, id: `${id} end`, parent_id: id } as unknown as Doc }],
    [...in_scripts('connections', id), { i: { [`${id} end`]: { type: 'next' } } }],
    [...in_scripts('connections', `${id} end`), { i: {} }],
  ]);
  return apply_ops(project as unknown as Doc, scripts) as unknown as ProjectDocument;
}

const with_actor = (id: string, doc: ProjectDocument = project) =>
  apply_ops(doc as unknown as Doc, add_actor(id)) as unknown as ProjectDocument;

const music = (name: string, inst: string) => ({ header: { name, tempos: [] }, tracks: [], inst, obb: '' });
const compose = (inst: string): JSONOpList => ['midimusic', 0, 1, 'data', { r: true, i: music('old', inst) }];

function add_piece(name: string, inst: string): JSONOpList[] {
  const piece = { id: inst, name, data: music(name, inst), vol: 100, mode: 0 };
  return [
    ['midimusic', 0, { i: [inst, piece] }],
    ['midi_order', 0, { i: inst }],
  ];
}

const with_piece = apply_ops(project as unknown as Doc, add_piece('old', 'first')) as unknown as ProjectDocument;

const two_scenes: ProjectDocument = {
  ...project,
  theatre: {
    ...project.theatre,
    scenes_order: [SCENE, 'empty'],
    scenes: {
      ...project.theatre.scenes,
      empty: { ...project.theatre.scenes[SCENE], id: 'empty', actors: [], group_order: [] } as unknown as SceneRecord,
    },
  },
};

const add_to_group = (of: string, id: string): JSONOpList => [
  'theatre',
  'groups',
  `${of} group`,
  'actors',
  0,
  { i: id },
];

/** As the panel does it, which leaves one. */
function delete_scene({ store }: Friend, id: string): JSONOpList[] {
  const { scenes = {}, scenes_order = [] } = store.getDoc()?.theatre ?? {};
  if (scenes_order.length < 2) return [];
  const owned = [['scenes', id], ...(scenes[id]?.group_order ?? []).map((group) => ['groups', group])];
  const actors = (scenes[id]?.actors ?? []).map((actor) => ['actors', actor]);
  return [
    ['theatre', 'scenes_order', scenes_order.indexOf(id), { r: true }],
    ...[...owned, ...actors].map((path): JSONOpList => ['theatre', ...path, { r: true }]),
  ];
}

type Story = {
  /** Of the room; without one, the first friend shares it. */
  doc?: ProjectDocument;
  /** Between two of them, one thing happens; `calm` lets everything happen. */
  acts: (((a: Friend, b: Friend) => void) | 'calm')[];
  /** `heard` is what the two were told and asked, beside what the connection itself has to say. */
  check(doc: ProjectDocument, heard: string[]): void;
  /** Of a server that tells nobody what became of their last message. */
  is_silent?: boolean;
};

const OF_THE_LINE = ['joined', 'offline', 'reconnecting', 'load'];

const marks = ({ toolbox_order }: ProjectDocument) => [...toolbox_order].sort();
const blocks = (doc: ProjectDocument, kind: 'scenes' | 'actors', id: string) =>
  Object.keys(doc.theatre[kind][id]?.block_data_json.blocks ?? {});
const join_both: Story['acts'] = [(a) => a.join(), (_, b) => b.join(), 'calm'];

let come_back = () => {};
const LATE_MARKS = ['b2', 'b3', 'b4', 'b5', 'b6'];

const stories: Record<string, Story> = {
  'both edit; one goes offline, and loses the actor that it is on; it comes back': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (a) => a.select('old'),
      (a) => a.edit(mark('a1')),
      (_, b) => b.edit(mark('b1')),
      (a) => a.edit(add_block('actors', MASCOT, 'a1')),
      (_, b) => b.edit(add_block('scenes', SCENE, 'b1')),
      (a) => a.edit(mark('a2')),
      (a) => a.go_offline(),
      (a) => a.edit(...add_actor('made offline')),
      (_, b) => b.edit(...delete_actor(b, 'old')),
      (_, b) => b.edit(...add_actor('of the friend')),
      (a) => a.edit(add_block('actors', MASCOT, 'a2')),
      'calm',
      (a) => a.go_online(),
      (a) => a.edit(mark('a3')),
      // Also while the first friend's page loads.
      ...LATE_MARKS.map((text) => (_: Friend, b: Friend) => b.edit(mark(text))),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      const actors = [MASCOT, 'made offline', 'of the friend'].sort();
      expect(marks(doc)).toEqual(['a1', 'a2', 'a3', 'b1', ...LATE_MARKS]);
      expect(Object.keys(doc.theatre.actors).sort()).toEqual(actors);
      expect([...(doc.theatre.scenes[SCENE]?.actors ?? [])].sort()).toEqual(actors);
      expect(doc.theatre.styles['made offline style']?.url).toBe('uploaded made offline style');
      expect(blocks(doc, 'actors', MASCOT)).toEqual(expect.arrayContaining(['a1', 'a2']));
      expect(blocks(doc, 'scenes', SCENE)).toContain('b1');
    },
  },
  'one looks for another work while the page loads what has changed': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (a) => a.select('old'),
      (a) => a.go_offline(),
      (_, b) => b.edit(...delete_actor(b, 'old')),
      (_, b) => b.edit(mark('b1')),
      'calm',
      (a) => a.go_online(),
      ...LATE_MARKS.map((text) => (_: Friend, b: Friend) => b.edit(mark(text))),
      (a) => {
        come_back = a.try_another_work();
      },
      (_, b) => b.edit(mark('b7')),
      () => come_back(),
    ],
    check(doc) {
      expect(marks(doc)).toEqual(['b1', ...LATE_MARKS, 'b7']);
    },
  },
  'both change the same, one of them offline, who is asked once': {
    doc: project,
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(move_to(1)),
      (a) => a.edit(mark('a')),
      (_, b) => b.edit(move_to(2)),
      'calm',
      (a) => a.go_online(),
      (_, b) => b.edit(mark('b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['keep a copy?']);
      expect(doc.theatre.actors[MASCOT]?.x).toBe(2);
      expect(marks(doc)).toEqual(['a', 'b']);
    },
  },
  'both change scripts of the same actor, one of them offline': {
    doc: with_scripts('1', '2', '3', '4'),
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(write_number('1', 'a')),
      (a) => a.edit(add_block('actors', MASCOT, 'a')),
      (a) => a.edit(...hang('3 end', '3', '1 end')),
      (_, b) => b.edit(write_number('2', 'b')),
      (_, b) => b.edit(add_block('actors', MASCOT, 'b')),
      (_, b) => b.edit(write_number('4', 'b')),
      (_, b) => b.edit([...in_scripts('blocks', '1', 'location'), { r: true, i: [7, 7] }]),
      'calm',
      (a) => a.go_online(),
      (_, b) => b.edit(write_number('2 end', 'b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(blocks(doc, 'actors', MASCOT)).toEqual(expect.arrayContaining(['a', 'b']));
      expect(['1', '2', '4', '2 end'].map((id) => number_on(doc, id))).toEqual(['a', 'b', 'b', 'b']);
      const { blocks: merged, connections } = doc.theatre.actors[MASCOT]?.block_data_json ?? {};
      expect(merged?.['1']?.location).toEqual([7, 7]);
      expect(connections).toMatchObject({ 3: {}, '1 end': { '3 end': { type: 'next' } } });
    },
  },
  'both change the same script, one of them offline, who is asked about that alone': {
    doc: with_scripts('1', '2', '3'),
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(write_number('1', 'a')),
      (a) => a.edit(write_number('2', 'a')),
      (a) => a.edit(...hang('3 end', '3', '2 end')),
      (a) => a.edit(add_block('actors', MASCOT, 'a')),
      (_, b) => b.edit(write_number('3', 'b')),
      'calm',
      (a) => a.go_online(),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['keep a copy?']);
      expect(blocks(doc, 'actors', MASCOT)).toContain('a');
      expect(['1', '2', '3'].map((id) => number_on(doc, id))).toEqual(['a', undefined, 'b']);
      expect(doc.theatre.actors[MASCOT]?.block_data_json.connections).toMatchObject({
        3: { '3 end': { type: 'next' } },
        '2 end': {},
      });
    },
  },
  'both change scripts of the same actor at the same moment': {
    doc: with_scripts('1', '2'),
    acts: [
      ...join_both,
      (a) => a.edit(write_number('1', 'a')),
      (_, b) => b.edit(write_number('2', 'b')),
      (a) => a.edit(write_number('1 end', 'a')),
      (_, b) => b.edit(write_number('2 end', 'b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(['1', '1 end', '2', '2 end'].map((id) => number_on(doc, id))).toEqual(['a', 'a', 'b', 'b']);
    },
  },
  'one deletes an actor and a scene offline, in which the other goes on': {
    doc: with_actor('old', two_scenes),
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(...delete_actor(a, 'old')),
      (a) => a.edit(...delete_scene(a, 'empty')),
      (a) => a.edit(mark('a')),
      (_, b) => b.edit(add_block('actors', 'old', 'b')),
      (_, b) => b.edit(add_block('scenes', 'empty', 'b')),
      'calm',
      (a) => a.go_online(),
      (_, b) => b.edit(mark('b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['keep a copy?']);
      expect(marks(doc)).toEqual(['a', 'b']);
      const { scenes_order, groups, scenes } = doc.theatre;
      expect(scenes_order).toEqual([SCENE, 'empty']);
      expect(scenes[SCENE]?.group_order.map((id) => groups[id]?.actors)).toEqual([['old'], [MASCOT]]);
      expect([blocks(doc, 'actors', 'old'), blocks(doc, 'scenes', 'empty')]).toMatchObject([
        expect.arrayContaining(['b']),
        expect.arrayContaining(['b']),
      ]);
    },
  },
  'one deletes an actor just as the other goes on with it': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (_, b) => b.edit(add_block('actors', 'old', 'b')),
      (a) => a.edit(...delete_actor(a, 'old')),
      (a) => a.edit(mark('a')),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['keep a copy?']);
      expect(marks(doc)).toEqual(['a']);
      expect(blocks(doc, 'actors', 'old')).toContain('b');
    },
  },
  'one deletes a scene offline, into which the other puts an actor': {
    doc: two_scenes,
    acts: [
      ...join_both,
      (a) => a.go_offline(),
      (a) => a.edit(...delete_scene(a, 'empty')),
      (_, b) => b.edit(...add_actor('new', 'empty')),
      'calm',
      (a) => a.go_online(),
    ],
    check({ theatre }, heard) {
      expect(heard).toEqual(['keep a copy?']);
      expect(theatre.scenes_order).toEqual([SCENE, 'empty']);
      expect([theatre.actors.new?.scene, theatre.scenes.empty?.group_order]).toEqual(['empty', ['new group']]);
    },
  },
  'both delete one of the last two scenes': {
    doc: two_scenes,
    acts: [
      ...join_both,
      (a) => a.edit(mark('a1')),
      (a) => a.edit(...delete_scene(a, 'empty')),
      (a) => a.edit(mark('a2')),
      (_, b) => b.edit(mark('b1')),
      (_, b) => b.edit(...delete_scene(b, SCENE)),
      (_, b) => b.edit(mark('b2')),
    ],
    check({ theatre, toolbox_order }, heard) {
      expect(heard).toEqual([]);
      expect([...toolbox_order].sort()).toEqual(['a1', 'a2', 'b1', 'b2']);
      const [left = ''] = theatre.scenes_order;
      const { scenes, actors, groups } =
        left === SCENE ? project.theatre : { ...two_scenes.theatre, actors: {}, groups: {} };
      expect(theatre).toMatchObject({ scenes_order: [left], scenes: { [left]: scenes[left] }, actors, groups });
    },
  },
  'one adds an actor to a group that the other deletes': {
    doc: with_actor('old'),
    acts: [
      ...join_both,
      (a) => a.edit(...add_actor('new').slice(0, 2), add_to_group('old', 'new')),
      (_, b) => b.edit(...delete_actor(b, 'old')),
    ],
    check({ theatre: { actors, groups, scenes } }) {
      expect(Object.keys(actors).sort()).toEqual([MASCOT, 'new'].sort());
      const listed = scenes[SCENE]?.group_order.flatMap((id) => groups[id]?.actors ?? []);
      expect(listed?.sort()).toEqual([MASCOT, 'new'].sort());
    },
  },
  'one adds an actor to a scene that the other deletes': {
    doc: two_scenes,
    acts: [
      ...join_both,
      (a) => a.edit(...add_actor('new', 'empty')),
      (_, b) => b.edit(...delete_scene(b, 'empty')),
      (a) => a.edit(...add_actor('newer', 'empty').slice(0, 2), add_to_group('new', 'newer')),
    ],
    check({ theatre: { actors, groups, scenes } }) {
      // Deleted without a connection, the scene is there again.
      const scene = 'empty' in scenes ? 'empty' : SCENE;
      expect([actors.new?.scene, actors.newer?.scene]).toEqual([scene, scene]);
      const listed = scenes[scene]?.group_order.flatMap((id) => groups[id]?.actors ?? []);
      expect(listed).toEqual(['newer', 'new', ...(scene === SCENE ? [MASCOT] : [])]);
    },
  },
  'both compose on a piece of music, and add one of the same name': {
    doc: with_piece,
    acts: [
      ...join_both,
      (a) => a.edit(compose('a')),
      (_, b) => b.edit(compose('b')),
      (a) => a.edit(...add_piece('new', 'a new')),
      (_, b) => b.edit(...add_piece('new', 'b new')),
    ],
    check({ midimusic, midi_order }, heard) {
      expect(heard).toEqual([]);
      const names = midimusic.map(([, { name }]) => name);
      expect(names.toSorted()).toEqual(['new', 'new-1', 'old', 'old-1']);
      expect(midimusic.map(([, { data }]) => data.inst).toSorted()).toEqual(['a', 'a new', 'b', 'b new']);
      expect(midi_order.toSorted()).toEqual(midimusic.map(([id]) => id).toSorted());
    },
  },
  'one runs a program while the other goes on': {
    doc: project,
    acts: [
      ...join_both,
      (a) => a.run(true),
      (_, b) => b.edit(mark('b1')),
      (_, b) => b.edit(add_block('actors', MASCOT, 'b')),
      'calm',
      (a) => a.edit(mark('a1')),
      (a) => a.go_offline(),
      (a) => a.edit(mark('a2')),
      (_, b) => b.edit(mark('b2')),
      (a) => a.go_online(),
      (_, b) => b.edit(mark('b3')),
      (a) => a.edit(mark('a3')),
      'calm',
      (a) => a.run(false),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(marks(doc)).toEqual(['a1', 'a2', 'a3', 'b1', 'b2', 'b3']);
      expect(blocks(doc, 'actors', MASCOT)).toContain('b');
    },
  },
  'one shares a work and goes on': {
    acts: [
      (a) => a.join(),
      (a) => a.edit(mark('a1')),
      (a) => a.edit(mark('a2')),
      'calm',
      (_, b) => b.join(),
      (a) => a.edit(mark('a3')),
    ],
    check(doc, heard) {
      expect(heard).toEqual([]);
      expect(marks(doc)).toEqual(['a1', 'a2', 'a3']);
    },
  },
  'the author goes back to an older version, and goes on': {
    doc: with_actor('new'),
    acts: [
      ...join_both,
      (a) => a.restore(project),
      (a) => a.edit(mark('a1')),
      (a) => a.edit(mark('a2')),
      'calm',
      (_, b) => b.edit(mark('b')),
    ],
    check(doc, heard) {
      expect(heard).toEqual(['older version']);
      expect(Object.keys(doc.theatre.actors)).toEqual([MASCOT]);
      expect(marks(doc)).toEqual(['a1', 'a2', 'b']);
    },
  },
};

/** The user hears of it, or nothing is lost; nothing is there twice. */
const silent_server: Story = {
  doc: project,
  acts: [
    ...join_both,
    ...['a1', 'a2', 'a3', 'a4'].map((text) => (a: Friend) => a.edit(mark(text))),
    ...['b1', 'b2'].map((text) => (_: Friend, b: Friend) => b.edit(mark(text))),
  ],
  is_silent: true,
  check(doc, heard) {
    expect(new Set(marks(doc)).size).toBe(doc.toolbox_order.length);
    if (heard.length === 0) expect(marks(doc)).toEqual(['a1', 'a2', 'a3', 'a4', 'b1', 'b2']);
    else expect(heard).toEqual(['keep a copy?']);
  },
};

/** After so many events, a line breaks, which the server notices now or with the next join; or the services restart. */
type Cut = { after: number; how: 'noticed' | 'unnoticed' | 'restart'; is_of_friend?: boolean };

/** Gives the number of events, and after how many of them the first friend was in step again. */
async function run({ doc, acts, check, is_silent = false }: Story, cuts: Cut[]) {
  const work = new OneProcess(doc, !is_silent);
  const [a, b] = [new Friend(work, doc ? undefined : project), new Friend(work)] as const;
  const log: string[] = [];
  let count = 0;
  let in_step_after = 0;

  async function next() {
    const [event] = work.events;
    if (event) log.push(`${event.lane} ${event.name}`);
    await work.next();
    if (event) count++;
    const cut = cuts.find(({ after }) => after === count);
    if (event && cut) {
      log.push('cut');
      if (cut.how === 'restart') work.restart();
      else (cut.is_of_friend ? b : a).line?.lose(cut.how === 'noticed');
      in_step_after = 0;
    }
    if (a.is_in_step) in_step_after ||= count;
  }
  for (const act of [...acts, 'calm'] as const) {
    if (act !== 'calm') {
      log.push(String(act));
      act(a, b);
    }
    do await next();
    while (act === 'calm' && work.events.length > 0);
  }
  try {
    const shared = work.document;
    check(
      shared,
      [...a.heard, ...b.heard].filter((what) => !OF_THE_LINE.includes(what)),
    );
    for (const { store, session } of [a, b]) {
      expect(lasting(store.getDoc())).toEqual(shared);
      expect(session.has_unsent_edits).toBe(false);
    }
    const extra = { user_state: { 1: { current_entity: a.selected }, 2: { current_entity: b.selected } } };
    for (const { store } of [a, b]) expect(store.getDoc()).toMatchObject({ extra });
  } catch (error) {
    throw new Error(`${log.join('\n')}\n\na heard: ${a.heard}\nb heard: ${b.heard}`, { cause: error });
  }
  return { count, in_step_after };
}

test.each(Object.entries(stories))('%s: the line breaks at any moment, and again', async (_, story) => {
  const { count } = await run(story, []);
  for (let first = 1; first <= count; first++) {
    for (const how of ['noticed', 'unnoticed', 'restart'] as const) {
      const cut = { after: first, how };
      const { in_step_after } = await run(story, [cut]);
      // Until the two are in step again, each in one of the ways.
      for (let second = first + 1; second <= in_step_after; second++)
        if (how === (second % 2 ? 'noticed' : 'unnoticed'))
          await run(story, [cut, { after: second, how, is_of_friend: second % 3 === 0 }]);
    }
  }
});

test('a server that does not tell what has arrived: nothing comes twice, and the user hears of what may be lost', async () => {
  const { count } = await run(silent_server, []);
  for (let after = 1; after <= count; after++) await run(silent_server, [{ after, how: 'noticed' }]);
});

test.each([
  [100, []],
  [101, ['too_far_behind', 'load']],
])('%i edits of others during a run', async (edits, heard) => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.heard.length = 0;
  a.run(true);
  for (let n = 0; n < edits; n++) b.edit(mark(`b${n}`));
  await work.calm_down();
  expect(a.store.getDoc()?.toolbox_order).toEqual([]);
  a.run(false);
  await work.calm_down();
  expect(a.heard).toEqual(heard);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('an image that was made offline is uploaded before the document is opened anew, which forgets it', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.run(true);
  for (let n = 0; n < 101; n++) b.edit(mark(`b${n}`));
  await work.calm_down();
  a.go_offline();
  a.run(false);
  await work.calm_down();
  a.edit(...add_actor('made offline'));
  const opened: (string | undefined)[] = [];
  a.store.observe({ edited() {}, replaced: (doc) => opened.push(doc?.theatre.styles['made offline style']?.url) });
  a.go_online();
  await work.calm_down();
  expect(opened).toEqual(['uploaded made offline style']);
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
});

test('whoever hears that the document could not be shown can reconnect', async () => {
  const work = new OneProcess(project);
  const a = new Friend(work);
  vi.spyOn(a.store, 'createDocFromTPX').mockImplementationOnce(() => {
    throw new Error('No stage');
  });
  a.join();
  await work.calm_down();
  expect(a.heard).toContain('Error: No stage');
  expect(a.is_in_step).toBe(true);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('a project that nobody could open stays with whoever has made it, who hears of it once', async () => {
  using _log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const work = new OneProcess(project);
  const a = new Friend(work);
  a.join();
  await work.calm_down();
  a.edit(['theatre', 'actors', MASCOT, { r: true, i: 5 }]);
  await work.calm_down();
  expect(a.heard.filter((what) => !OF_THE_LINE.includes(what))).toEqual(['refused', 'keep a copy?']);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});

test('what is edited during an attempt to open another work reaches the others', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(mark('sent'));
  const go_back = a.try_another_work();
  a.edit(mark('edited meanwhile'));
  b.edit(mark('of the friend'));
  go_back();
  await work.calm_down();
  expect(marks(work.document)).toEqual(['edited meanwhile', 'of the friend', 'sent']);
  for (const { store } of [a, b]) expect(lasting(store.getDoc())).toEqual(work.document);
  expect(a.heard).not.toContain('keep a copy?');
});

test('whoever looks for another work during a load has nothing left to save afterwards', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.heard.length = 0;
  b.restore(project);
  while (!work.events.some(({ name }) => name === 'set_doc_relay')) await work.next();
  a.edit(mark('lost to it'));
  while (!a.heard.includes('load')) await work.next();
  const go_back = a.try_another_work();
  await work.calm_down();
  go_back();
  await work.calm_down();
  expect(a.heard).toContain('keep a copy?');
  expect(a.session.has_unsent_edits).toBe(false);
  expect(lasting(a.store.getDoc())).toEqual(work.document);
});
