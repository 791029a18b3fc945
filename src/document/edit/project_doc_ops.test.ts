/*
 * Runs the edit operations on a sample project and checks the document that results. Simple edits
 * stand in a table of title, edit, reader and expected value. The later tests need more set-up:
 * they merge a reordering with a co-editor's insertion, count the operations of one call, expect
 * an error, or switch the connection on and off. All of them work on the one shared document and
 * store, so a project is opened before each test.
 */
import type { Doc, JSONOpList } from 'ot-json1';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { apply_ops as merge_ops, rebase } from '#coll';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { open_document } from '../open_document.ts';
import type { MidiEntry, ProjectDocument, VariableRecord, VideoEntry } from '../project_document.ts';
import { action_set_project_state } from '../project_state.ts';
import type { DocOpList, DocPath } from '../store/doc_op.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '../testing/open_project.ts';
import { value_at } from './doc_ops.ts';
import { project_doc_ops } from './project_doc_ops.ts';

/**
 * The cast hides every field but `id` and `name`, so this suits only edits that get by without the
 * others.
 */
const named = <T>(id: string) => ({ id, name: id }) as T;
const { scene, actor, group, style, video, timer, toolbox, variable, audio, midimusic_op, broadcast, user } =
  project_doc_ops;

// `void` drops the result, since vitest would run a returned function as clean-up.
beforeEach(() => void open_project());

describe('an edit changes the open document', () => {
  const the_scene = (doc: ProjectDocument) => doc.theatre.scenes[SCENE];
  // A missing scene or style reads as false too.
  const is_background_fitted = (doc: ProjectDocument) =>
    doc.theatre.styles[the_scene(doc)?.current_style_id ?? '']?.adaptive ?? false;
  // The name stands both on the piece and in the header of its notes, as the renaming case needs.
  const song = { ...named<MidiEntry>('song'), data: { header: { name: 'song', tempos: [] } } } as unknown as MidiEntry;

  // The two background cases hinge on the stage's proportions. From 620 × 900, for example, 1240 ×
  // 1800 gives 1240 · 900 = 1800 · 620, so no style is touched; 960 × 720 gives unequal products,
  // and the backgrounds become adaptive.
  test.each<[string, () => void, (doc: ProjectDocument) => unknown, unknown]>([
    ['a scene comes last', () => scene.add_scene(named('s2')), (doc) => doc.theatre.scenes_order, [SCENE, 's2']],
    ['the stage is turned', () => scene.set_scene_scale(900, 620), (doc) => doc.size, { width: 900, height: 620 }],
    ['a background covers a stage of another shape', () => scene.set_scene_scale(960, 720), is_background_fitted, true],
    ['a larger stage leaves it as it is', () => scene.set_scene_scale(1240, 1800), is_background_fitted, false],
    [
      'an actor comes on top',
      () => actor.add_actor(named('a'), named('g'), SCENE),
      (doc) => [the_scene(doc)?.group_order, !!doc.theatre.actors.a, !!doc.theatre.groups.g],
      [['g', MASCOT_GROUP], true, true],
    ],
    [
      'a field that a record lacks is added',
      () => {
        // The new scene has a `name` but no `visible`, so the one call below must both replace and
        // add.
        scene.add_scene(named('s2'));
        scene.set_scene_props_value('s2', { visible: false, name: 'new' });
      },
      (doc) => doc.theatre.scenes.s2,
      { id: 's2', visible: false, name: 'new' },
    ],
    [
      'an actor leaves its group',
      () => actor.remove_actor_in_group(MASCOT, MASCOT_GROUP),
      (doc) => [doc.theatre.actors, doc.theatre.groups[MASCOT_GROUP]?.actors],
      [{}, []],
    ],
    [
      'groups go, whichever of them there are',
      () => group.remove_groups(['missing', MASCOT_GROUP]),
      (doc) => doc.theatre.groups,
      {},
    ],
    [
      'a style comes last',
      () => style.add_style(named('costume'), MASCOT),
      (doc) => doc.theatre.actors[MASCOT]?.styles.indexOf('costume'),
      5,
    ],
    [
      'a second video takes the place of the first',
      () => {
        video.add_video(named<VideoEntry>('first'));
        video.add_video(named<VideoEntry>('second'));
      },
      (doc) => Object.keys(doc.theatre.videos),
      ['second'],
    ],
    [
      'the timer shows, goes and shows again',
      () => {
        // The two positions differ, so the result shows that the second timer was written after
        // the removal.
        timer.add_timer({ x: 1, y: 1 }, 1);
        timer.remove_timer();
        timer.add_timer({ x: 2, y: 2 }, 1);
      },
      (doc) => doc.theatre.timer,
      { position: { x: 2, y: 2 }, scale: 1 },
    ],
    [
      'copied variables come last, in their order',
      () => {
        // Each new variable goes to index 0, hence `b` then `a` gives `a, b`. The copies are both
        // inserted at index 2, the last one first: `y`, then `x` before it.
        variable.add_variable(named('b'));
        variable.add_variable(named('a'));
        variable.add_variables_by_copy([named('x'), named('y')]);
      },
      (doc) => doc.variable_order,
      ['a', 'b', 'x', 'y'],
    ],
    [
      'a variable of an older project gets a theme',
      () => {
        variable.add_variable(named<VariableRecord>('old'));
        variable.set_variable({ variable_id: 'old', edit_type: 'theme', theme: 'common' });
      },
      (doc) => doc.variables.old,
      { id: 'old', name: 'old', theme: 'common' },
    ],
    [
      'a renamed piece has its name in the notes too',
      () => {
        midimusic_op.add_midimusic(song, 0);
        midimusic_op.edit_midimusic('song', 'name', 'tune');
      },
      (doc) => doc.midimusic,
      [['song', { id: 'song', name: 'tune', data: { header: { name: 'tune', tempos: [] } } }]],
    ],
    [
      'music, clips and cloud variables bring back the category that shows them',
      () => {
        // The switch goes off only after the piece is added; otherwise `add_midimusic` would
        // already have turned it on, and `set_midimusic` would prove nothing.
        midimusic_op.add_midimusic(song, 0);
        toolbox.set_toolbox_state({ midimusic: false });
        midimusic_op.set_midimusic({ ...song, mode: 1 });
        video.add_video(named('clip'));
        project_doc_ops.cloud_variable.add_cloud_variable(named('score'));
      },
      (doc) => doc.toolbox,
      expect.objectContaining({ midimusic: true, video: true, cloud_variable: true }),
    ],
    [
      'a broadcast name joins the list of its scene',
      () => broadcast.add_broadcast(SCENE, 'go'),
      (doc) => doc.broadcasts[SCENE],
      ['Hi', 'go'],
    ],
    [
      'a scene without a list gets one of its own',
      () => broadcast.add_broadcast('s2', 'go'),
      (doc) => doc.broadcasts.s2,
      ['go'],
    ],
    ['a sound that is in no order stays', () => audio.remove_audio('none'), (doc) => doc.audio, {}],
  ])('%s', (_, edit, read, expected) => {
    edit();
    expect(read(open_document())).toEqual(expected);
  });
});

/**
 * Seven arrangements of the same four ids: unchanged, first to last, last to first, reversed,
 * neighbours swapped, halves swapped, and the middle two swapped.
 */
const ORDERS = ['abcd', 'bcda', 'dabc', 'dcba', 'badc', 'cdab', 'acbd'].map((order) => [...order]);

test.each<[string, DocPath, (order: string[]) => void]>([
  [
    'the layers of a scene',
    ['theatre', 'scenes', SCENE, 'group_order'],
    (order) => group.set_group_order_in_scene(SCENE, order),
  ],
  [
    'the actors of a group',
    ['theatre', 'groups', MASCOT_GROUP, 'actors'],
    (actors) => group.set_group(MASCOT_GROUP, { actors }),
  ],
  ['styles', ['theatre', 'actors', MASCOT, 'styles'], (order) => style.set_style_order(order, MASCOT)],
])('%s take any order, and keep what a co-editor adds at the same moment', (_, path, reorder) => {
  // Replaces the list at `path` by `a, b, c, d`. Every round starts again from this document.
  const before = merge_ops(open_document() as unknown as Doc, [[...path, { r: true, i: [...'abcd'] }]]);
  // The co-editor inserts between `b` and `c`, at index 2 of the same starting list.
  const theirs: JSONOpList = [...path, 2, { i: 'new' }];
  let mine: JSONOpList[] = [];
  // Catches the operations that the edit hands to the store, without the nulls that stand for no
  // change.
  const edited = (ops: DocOpList) => {
    mine = ops.filter((op) => !!op);
  };
  // The adapter is shared, so the observer has to go when the test ends.
  onTestFinished(project_doc_adapter.observe({ edited, replaced() {} }));
  for (const order of ORDERS) {
    // Emptied so that a round that reports no edit cannot reuse the operations of the one before.
    mine = [];
    project_doc_adapter.setDoc(before as unknown as ProjectDocument);
    reorder(order);
    expect(value_at(path)).toEqual(order);
    // Their insertion is applied first, then our operations, rebased to allow for it.
    const merged = merge_ops(before, [theirs, ...rebase(mine, theirs).own]);
    project_doc_adapter.setDoc(merged as unknown as ProjectDocument);
    const list = value_at(path) as string[];
    // Where `new` ends up is left open; it must survive, and the other four must keep the order
    // asked for.
    expect(list).toContain('new');
    expect(list.filter((id) => id !== 'new')).toEqual(order);
  }
});

test('the toolbox switches of one call are one operation', () => {
  // The spy still calls the real method, so the document changes as well.
  const apply = vi.spyOn(project_doc_adapter, 'applyOpFromIDE');
  toolbox.set_toolbox_state({ physics: true, camera: true });
  expect(apply.mock.lastCall?.[0]).toHaveLength(1);
  expect(open_document().toolbox).toMatchObject({ physics: true, camera: true, pen: false });
  apply.mockRestore();
});

test('a style that its owner does not have is not removed', () => {
  // The lookup fails before any operation is built, so neither the record nor the list is touched.
  expect(() => style.remove_style(MASCOT, 'missing')).toThrow('未找到造型missing');
});

test('co-editors learn what the user selects while connected, and where they work also while not', () => {
  app_store.dispatch(action_set_user_info_state({ user_id: '7' }));
  // User 7 needs an entry beforehand: a user without one counts as unknown, and neither method
  // would write anything.
  project_doc_adapter.setDoc({
    ...open_document(),
    extra: { current_drag: '', current_toolbox: '', user_state: { 7: { current_variable: 'score' } } },
  });
  // A function, because the state has to be read afresh after each edit.
  const my_state = () => open_document().extra?.user_state[7];

  app_store.dispatch(action_set_project_state({ is_coll_work: true, is_coll_work_connected: false }));
  // Without a connection this writes nothing, whereas the next call needs only `is_coll_work`. So
  // `current_entity` is absent from the first expectation.
  user.set_user_state('current_entity', MASCOT);
  project_doc_ops.user_movement_op.user_editing_current_stage_item('current_stage_actor', MASCOT);
  expect(my_state()).toEqual({ current_variable: 'score', current_stage_actor: MASCOT });

  app_store.dispatch(action_set_project_state({ is_coll_work_connected: true }));
  user.set_user_state('current_entity', MASCOT);
  // Picking an entity empties `current_variable`, which was `score`, but leaves
  // `current_stage_actor` alone.
  expect(my_state()).toMatchObject({ current_entity: MASCOT, current_variable: '', current_stage_actor: MASCOT });
});
