import { insertOp, type JSONOpList, moveOp, removeOp, replaceOp } from 'ot-json1';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { get_checked_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { get_style_data_url, remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { refresh_reference_labels, rename_references } from '#blocks/engine/references/block_references.ts';
import { install_toolbox } from '#blocks/toolbox/toolbox_feature.ts';
import { action_set_toolbox_flags } from '#blocks/toolbox/toolbox_state.ts';
import { apply_ops, changes_between } from '#coll';
import { install_midi } from '#features/midi/midi_feature.ts';
import { compose_piece, edit_piece, save_painted_piece } from '#features/midi/project_pieces.ts';
import { install_realtime } from '#features/realtime/realtime_feature.ts';
import { audio_effects } from '#features/sounds/audio_effects.ts';
import { install_video } from '#features/video/video_feature.ts';
import { broadcast_manager } from '../broadcasts/broadcast_manager.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { connect_editor_parts, type EditorParts } from '../editor_parts.ts';
import { register_style_image } from '../entities/style_images.ts';
import { extensions } from '../extensions/extension_loader.ts';
import { open_document } from '../open_document.ts';
import {
  type MidiEntry,
  type RawMidi,
  type SceneRecord,
  type StyleRecord,
  VariableEditType,
  type VariableRecord,
} from '../project_document.ts';
import { action_set_project_state } from '../project_state.ts';
import { queue_doc_task } from '../store/doc_task_queue.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { idle_parts } from '../testing/idle_parts.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '../testing/open_project.ts';
import { action_add_tpx_entity } from '../theatre/entity_actions.ts';
import { entity_sagas } from '../theatre/entity_sagas.ts';
import { set_theatre_state } from '../theatre/theatre_actions.ts';
import { register_doc_effects } from './register_doc_effects.ts';
import { keep_own_variables_apart } from './variables_apart.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#blocks/engine/references/block_references.ts');

vi.mock('#features/video/video_extension.ts', () => ({ start_video() {} }));
vi.mock('#features/sounds/audio_resources.ts', () => ({ load_document_sound: vi.fn() }));
vi.mock('#assets/resources/image_url_fetcher.ts', () => ({ get_checked_image_data_url: vi.fn() }));

const SECOND_SCENE = '22222222-2222-4222-8222-222222222222';
const NEW_ID = '33333333-3333-4333-8333-333333333333';
const theatre = () => app_store.get_state().theatre_state;

let calls: string[] = [];
/** On the stage: a running game may have left the selected one. */
let shown_scene = SCENE;

/** A part of the editor that only notes what it is asked. */
const part = (answers: Record<string, unknown> = {}) =>
  new Proxy(answers, {
    get: (_, name: string) =>
      name in answers
        ? answers[name]
        : (...args: unknown[]) => void calls.push([name, ...args.filter((arg) => typeof arg !== 'object')].join(' ')),
  });

const follow = () => new Promise<void>((done) => queue_doc_task(done));

/** A change as the collaboration client applies it. */
async function co_editor_applies(op: JSONOpList | null) {
  project_doc_adapter.applyOpFromServer([op], '7');
  await follow();
}

beforeAll(() => {
  register_doc_effects();
  install_toolbox();
  project_doc_adapter.registerEffects(audio_effects, 'audio');
  install_midi();
  install_video();
  install_realtime();
  entity_sagas();
  app_store.dispatch(action_set_project_state({ online_users: [{ id: 7, nickname: 'Mia' }] }));
});

beforeEach(async () => {
  const { theatre: saved } = open_project();
  app_store.dispatch(action_add_tpx_entity({ ...saved, current_scene: SCENE, current_entity: SCENE }));
  const second = { ...(open_document().theatre.scenes[SCENE] as SceneRecord), id: SECOND_SCENE, group_order: [] };
  project_doc_ops.scene.add_scene(second);
  await follow();
  calls = [];
  shown_scene = SCENE;
  connect_editor_parts({
    stage: part({
      get_actor_by_id: () => undefined,
      get_editor: idle_parts.stage.get_editor,
      get_current_scene_id: () => shown_scene,
    }),
    workspace_panel: part(),
    block_references: part(),
    co_editing: part(),
    coll_conflict_dialogs: part(),
  } as unknown as Partial<EditorParts>);
});

afterEach(() => connect_editor_parts(idle_parts));

test('a scene removed here takes its workspace along, and blocks that named it show "?"', async () => {
  project_doc_ops.scene.remove_scene(SECOND_SCENE, 1);
  await follow();
  expect(calls).toEqual([
    `remove_scene ${SECOND_SCENE}`,
    'hide_editor',
    `clear_references ${SECOND_SCENE} scene`,
    `remove_workspace_by_id ${SECOND_SCENE}`,
  ]);
});

test('what is removed together leaves the panels together', async () => {
  const shown = [theatre().styles];
  const stop = app_store.subscribe(() => theatre().styles === shown.at(-1) || shown.push(theatre().styles));
  project_doc_ops.style.remove_styles(open_document().theatre.actors[MASCOT]?.styles ?? []);
  await follow();
  stop();
  expect(shown).toHaveLength(2);
  expect(Object.keys(theatre().styles)).toEqual(Object.keys(open_document().theatre.styles));
});

test('when a co-editor removes the scene on the screen, the user hears who and stands on its neighbour', async () => {
  app_store.dispatch(set_theatre_state({ current_scene: SECOND_SCENE, current_entity: SECOND_SCENE }));
  shown_scene = SECOND_SCENE;
  await co_editor_applies(removeOp(['theatre', 'scenes_order', 1]));
  await co_editor_applies(removeOp(['theatre', 'scenes', SECOND_SCENE]));
  expect(theatre()).toMatchObject({ current_scene: SCENE, current_entity: SCENE, scenes_order: [SCENE] });
  expect(calls.slice(0, 3)).toEqual([`goto_scene_by_id ${SCENE}`, 'info Mia', `select_workspace_by_id ${SCENE}`]);
  expect(calls.join()).not.toContain('clear_references');
});

test('a co-editor who removes another scene leaves the frame of the selected actor alone', async () => {
  await co_editor_applies(removeOp(['theatre', 'scenes', SECOND_SCENE]));
  expect(calls).toEqual([`remove_scene ${SECOND_SCENE}`, `remove_workspace_by_id ${SECOND_SCENE}`]);
});

test('a running game leaves its scene only when a co-editor removes that', async () => {
  shown_scene = SECOND_SCENE;
  await co_editor_applies(moveOp(['theatre', 'scenes_order', 0], ['theatre', 'scenes_order', 1]));
  expect(calls).toEqual([]);
  await co_editor_applies(removeOp(['theatre', 'scenes_order', 0]));
  expect(calls).toEqual([`goto_scene_by_id ${SCENE}`]);
});

test('a scene moved by a co-editor keeps the user where they are', async () => {
  await co_editor_applies(moveOp(['theatre', 'scenes_order', 0], ['theatre', 'scenes_order', 1]));
  expect(theatre()).toMatchObject({ current_scene: SCENE, scenes_order: [SECOND_SCENE, SCENE] });
  expect(calls).toEqual([]);
});

test('a message that a co-editor moves keeps its name in the menus', async () => {
  for (const name of ['go', 'stop']) project_doc_ops.broadcast.add_broadcast(SCENE, name);
  await follow();
  await co_editor_applies(moveOp(['broadcasts', SCENE, 0], ['broadcasts', SCENE, 1]));
  expect(broadcast_manager.get_save_data()[SCENE]).toEqual(open_document().broadcasts[SCENE]);
  expect(broadcast_manager.get_save_data()[SCENE]).toContain('go');
});

test('a new name that a co-editor gives shows on the blocks at once, whatever operation brings it', async () => {
  const clip = { id: NEW_ID, name: 'clip', url: 'clip', visible: true, x: 0, y: 0, width: 1, height: 1, scale: 1 };
  project_doc_ops.video.add_video(clip);
  const sound = { id: NEW_ID, name: 'sound', effects: [], playback_rate: 1, volume: 1, url: '', cdn_url: '' };
  project_doc_ops.audio.add_audio(sound);
  await follow();
  const style_of = (kind: 'actors' | 'scenes', id: string) => open_document().theatre[kind][id]?.styles[0] ?? '';
  const names = [
    ['theatre', 'styles', style_of('actors', MASCOT), 'name'],
    ['theatre', 'styles', style_of('scenes', SCENE), 'name'],
    ['theatre', 'scenes', SCENE, 'screen_name'],
    ['theatre', 'actors', MASCOT, 'name'],
    ['theatre', 'videos', NEW_ID, 'name'],
    ['audio', NEW_ID, 'name'],
  ];
  calls = [];
  vi.mocked(rename_references).mockClear();
  vi.mocked(refresh_reference_labels).mockClear();
  const doc = open_document();
  const renamed = apply_ops(
    doc,
    names.map((path) => replaceOp(path, true, 'new')),
  );
  project_doc_adapter.applyOpFromServer(changes_between(doc, renamed), '7');
  await follow();
  expect(calls).toEqual([
    `rename_references style ${MASCOT}`,
    `rename_references style ${SCENE}`,
    'rename_references scene',
    'rename_references actor',
  ]);
  expect(refresh_reference_labels).toHaveBeenCalledExactlyOnceWith('video');
  expect(rename_references).toHaveBeenCalledExactlyOnceWith('audio');
});

test.each([
  ['an actor', 'actors', MASCOT],
  ['a background', 'scenes', SCENE],
] as const)('the monitors of its own variables follow %s that gets another name', async (_, kind, id) => {
  project_doc_ops.variable.add_variable({ id: 'own', name: 'lives', current_entity: id } as VariableRecord);
  await follow();
  calls = [];
  await co_editor_applies(replaceOp(['theatre', kind, id, 'name'], true, 'Sky'));
  expect(calls).toContain('set_variable_name own lives');
  project_doc_ops.variable.remove_variable('own');
  await follow();
});

test('an actor that comes to another scene, as its own is deleted, also does so on the stage', async () => {
  await co_editor_applies(replaceOp(['theatre', 'actors', MASCOT, 'scene'], true, SECOND_SCENE));
  expect(calls).toEqual([`remove_actor ${MASCOT}`, `add_actor ${MASCOT} ${SECOND_SCENE}`]);
});

test.each([
  [false, [`set_x ${MASCOT} 5`]],
  [true, [`emit_break_event ${MASCOT}`, 'update_actor_properties']],
])('an actor that is being dragged (%s) follows a change of its place', async (dragged, expected) => {
  const stage_actor = { is_dragging: () => dragged };
  const stage = part({ get_actor_by_id: () => stage_actor, get_editor: idle_parts.stage.get_editor });
  connect_editor_parts({ stage } as unknown as Partial<EditorParts>);
  await co_editor_applies(replaceOp(['theatre', 'actors', MASCOT, 'x'], true, 5));
  expect(calls).toEqual([...expected, 'hide_ot_users_tooltip']);
  expect(theatre().actors[MASCOT]?.x).toBe(5);
});

test.each([
  ['on the screen', SCENE, ['decompose_and_transform_op', 'analyze_op_and_update', `reset_workspace_stack ${SCENE}`]],
  ['of another entity', MASCOT, ['analyze_op_and_update', `reset_workspace_stack ${MASCOT}`]],
])('scripts %s follow a co-editor, and nobody can undo past that', async (_, id, expected) => {
  const procedures = part({ get_procedures: () => new Map() });
  connect_editor_parts({ workspace_ot_adapter: part(), procedures } as unknown as Partial<EditorParts>);
  const comments = ['theatre', id === SCENE ? 'scenes' : 'actors', id, 'block_data_json', 'comments'];
  await co_editor_applies(insertOp([...comments, 'note'], {}));
  expect(calls).toEqual(expected);
});

test('a new order in a group reaches the stage, also when its record names no scene', async () => {
  const group = ['theatre', 'groups', MASCOT_GROUP];
  await co_editor_applies(replaceOp([...group, 'scene'], true, ''));
  await co_editor_applies(replaceOp([...group, 'actors'], true, [MASCOT]));
  expect(calls).toContain(`update_actors_order ${SCENE}`);
});

test('a group is hidden from students with its last actor, and shown with the first', async () => {
  const is_visible = async (editable_in_tuition_mode: boolean) => {
    project_doc_ops.actor.set_actor_props(MASCOT, { editable_in_tuition_mode });
    await follow();
    return open_document().theatre.groups[MASCOT_GROUP]?.visible;
  };
  expect(await is_visible(false)).toBe(false);
  expect(await is_visible(true)).toBe(true);
});

test('a new actor shows in the panels once the extensions that it needs are there, and even if they fail', async () => {
  let fail = (_: Error) => {};
  connect_editor_parts({
    toolbox: { get_toolbox_state_from_entity: () => ({ physics2: true }) } as unknown as EditorParts['toolbox'],
  });
  extensions.add({ physics: { switches: ['physics2'], start: () => new Promise((_, reject) => (fail = reject)) } });
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const copy = { ...open_document().theatre.actors[MASCOT], id: NEW_ID } as never;
  project_doc_ops.actor.copy_actor_in_group(copy, MASCOT_GROUP);
  await vi.waitFor(() => expect(calls.join()).toContain(`add_actor ${NEW_ID}`));
  expect(theatre().actors[NEW_ID]).toBeUndefined();
  fail(new Error('offline'));
  await follow();
  expect(theatre().actors[NEW_ID]?.name).toBe(theatre().actors[MASCOT]?.name);
  expect(theatre().groups[MASCOT_GROUP]?.actors).toContain(NEW_ID);
  log.mockRestore();
});

test('a costume from a co-editor is fetched, from the backup host if need be; one that cannot be had can be repainted', async () => {
  const cdn_url = 'https://static.tavlon.example/hat.png';
  const style = { id: NEW_ID, name: 'hat', url: '', cdn_url, rotate_center: { x: 0, y: 0 }, pivot: { x: 0, y: 0 } };
  const path = ['theatre', 'styles', NEW_ID];
  const fetched = vi.mocked(get_checked_image_data_url).mockRejectedValue(new Error('down'));

  await co_editor_applies(insertOp(path, style));
  const fallback = get_style_data_url('unknown');
  expect(get_style_data_url(NEW_ID)).toBe(fallback);

  await co_editor_applies(insertOp(['theatre', 'actors', MASCOT, 'styles', 0], NEW_ID));
  fetched.mockImplementation(async (url) => (url.includes('backup') ? 'data:hat' : Promise.reject(new Error('down'))));
  await co_editor_applies(replaceOp(path, true, style));
  await vi.waitFor(() => expect(get_style_data_url(NEW_ID)).toBe('data:hat'));

  remove_style_urls();
});

test('nobody waits for the image of a co-editor, who may draw it again while it is on its way', async () => {
  vi.useFakeTimers();
  let arrive = (_: string) => {};
  const first = new Promise<string>((resolve) => {
    arrive = resolve;
  });
  const fetched = vi.mocked(get_checked_image_data_url).mockReset();
  fetched.mockImplementation(async (url) => (url.endsWith('1') ? first : 'data:2'));
  const path = ['theatre', 'styles', NEW_ID];
  const style = (url: string) => ({ id: NEW_ID, name: 'hat', url, cdn_url: url, rotate_center: { x: 0, y: 0 } });
  const shown: string[] = [];
  const show = ({ style_url }: { style_url: string }) => void shown.push(style_url);
  connect_editor_parts({ stage: part({ add_style: show, edit_style: show }) } as unknown as Partial<EditorParts>);
  project_doc_adapter.applyOpFromServer([insertOp(path, style('https://cdn.example/1'))], '7');
  const click = vi.fn();
  queue_doc_task(click);
  await vi.advanceTimersByTimeAsync(100);
  expect(fetched).toHaveBeenCalled();
  expect(click).toHaveBeenCalled();
  project_doc_adapter.applyOpFromServer([replaceOp(path, true, style('https://cdn.example/2'))], '7');
  await vi.advanceTimersByTimeAsync(100);
  arrive('data:1');
  await vi.advanceTimersByTimeAsync(100);
  expect(get_style_data_url(NEW_ID)).toBe('data:2');
  // Its actor is still on the way.
  expect(shown).toEqual([get_style_data_url('unknown'), 'data:2']);
  vi.useRealTimers();
  remove_style_urls();
});

test('what the user draws without a connection stays when the image of a co-editor comes late', async () => {
  let arrive = (_: string) => {};
  const late = new Promise<string>((resolve) => {
    arrive = resolve;
  });
  const fetched = vi.mocked(get_checked_image_data_url).mockReset().mockReturnValue(late);
  const id = open_document().theatre.actors[MASCOT]?.styles[0] ?? '';
  const style = open_document().theatre.styles[id] as StyleRecord;
  const of_co_editor = { ...style, url: 'https://cdn.example/1', cdn_url: 'https://cdn.example/1' };
  project_doc_adapter.applyOpFromServer([replaceOp(['theatre', 'styles', id], true, of_co_editor)], '7');
  await vi.waitFor(() => expect(fetched).toHaveBeenCalled());
  register_style_image(id, 'data:own');
  project_doc_ops.style.edit_style({ ...style, url: '', cdn_url: '' });
  arrive('data:1');
  await follow();
  expect(get_style_data_url(id)).toBe('data:own');
  remove_style_urls();
});

test('an actor that has just put on the costume that a co-editor removes wears another one', async () => {
  const [first = '', second = ''] = open_document().theatre.actors[MASCOT]?.styles ?? [];
  project_doc_ops.style.set_current_style_id(MASCOT, second);
  await follow();
  calls = [];
  await co_editor_applies(removeOp(['theatre', 'styles', second]));
  await co_editor_applies(removeOp(['theatre', 'actors', MASCOT, 'styles', 1]));
  expect(calls).toEqual([`remove_style ${second}`, expect.stringContaining(`set_style ${MASCOT} ${first}`)]);
});

test('an actor keeps on what a running program has put on it when another costume is deleted', async () => {
  const [, second = '', third = ''] = open_document().theatre.actors[MASCOT]?.styles ?? [];
  const stage_actor = { get_current_style: () => ({ style_id: third }) };
  const stage = part({ get_actor_by_id: () => stage_actor, get_editor: idle_parts.stage.get_editor });
  connect_editor_parts({ stage } as unknown as Partial<EditorParts>);
  await co_editor_applies(removeOp(['theatre', 'styles', second]));
  await co_editor_applies(removeOp(['theatre', 'actors', MASCOT, 'styles', 1]));
  expect(calls).toEqual([`remove_style ${second}`]);
});

test('a repainted costume shows at once to who has painted it, and to others as soon as the server is back', async () => {
  const id = open_document().theatre.actors[MASCOT]?.styles[0] ?? '';
  const path = ['theatre', 'styles', id];
  const cdn_url = 'https://static.tavlon.example/cap.png';
  const style = { ...(open_document().theatre.styles[id] as StyleRecord), url: cdn_url, cdn_url };
  const fetched = vi.mocked(get_checked_image_data_url).mockRejectedValue(new Error('down'));

  register_style_image(id, 'data:own', cdn_url);
  project_doc_ops.style.edit_style(style);
  await follow();
  expect(get_style_data_url(id)).toBe('data:own');

  vi.useFakeTimers();
  const next_url = 'https://static.tavlon.example/crown.png';
  project_doc_adapter.applyOpFromServer([replaceOp(path, true, { ...style, url: next_url, cdn_url: next_url })], '7');
  await vi.advanceTimersByTimeAsync(500);
  expect(get_style_data_url(id)).toBe('data:own');
  fetched.mockResolvedValue('data:crown');
  await vi.advanceTimersByTimeAsync(1000);
  expect(get_style_data_url(id)).toBe('data:crown');
  vi.useRealTimers();
  remove_style_urls();
});

test('a variable removed by a co-editor leaves the blocks alone and tells the user who was on it', async () => {
  project_doc_ops.variable.add_variable({ id: NEW_ID, name: 'score', is_global: true } as VariableRecord);
  const doc = open_document();
  const user_state = { '': { current_variable: NEW_ID } };
  project_doc_adapter.setDoc({ ...doc, extra: { current_drag: '', current_toolbox: 'variable', user_state } });
  await follow();
  calls = [];
  await co_editor_applies(removeOp(['variables', NEW_ID]));
  expect(calls).toEqual([`remove_variable ${NEW_ID}`, 'info Mia']);
  expect(app_store.get_state().variable_state).toEqual({});
});

test.each([
  ['0', 'score1', { x: 0, y: 60 }],
  ['f', 'score', { x: 0, y: 0 }],
])(
  'of two variables added at the same moment, the one with the higher id gives way (%s)',
  async (id, name, position) => {
    const answers = { get_next_cv_position: () => ({ x: 0, y: 60 }), do_monitors_overlap: () => true };
    connect_editor_parts({ stage: part(answers) } as unknown as EditorParts);
    const score = { id: NEW_ID, name: 'score', is_global: true, position: { x: 0, y: 0 } };
    project_doc_ops.variable.add_variable(score as VariableRecord);
    await co_editor_applies(insertOp(['variables', id], { ...score, id, position: { x: 0, y: 20 } }));
    await follow();
    expect(open_document().variables).toMatchObject({ [id]: { name: 'score' }, [NEW_ID]: { name, position } });

    // Both may have given way to a third one.
    const next = { x: 0, y: 120 };
    connect_editor_parts({ stage: part({ get_next_cv_position: () => next }) } as unknown as EditorParts);
    await co_editor_applies(replaceOp(['variables', id, 'position'], true, position));
    await follow();
    expect(open_document().variables[NEW_ID]?.position).toEqual(id < NEW_ID ? next : position);
  },
);

test('of two variables that get one name at the same moment, the one with the higher id gives way', async () => {
  const name_of = (id: string) => open_document().variables[id]?.name;
  const variable = { name: 'score', is_global: true };
  await co_editor_applies(insertOp(['variables', 'f'], { ...variable, id: 'f' }));
  await co_editor_applies(insertOp(['variables', '0'], { ...variable, id: '0', name: 'lives' }));
  project_doc_ops.variable.set_variable({ variable_id: 'f', edit_type: VariableEditType.NAME, name: 'points' });
  await follow();
  await co_editor_applies(replaceOp(['variables', '0', 'name'], true, 'points'));
  await follow();
  expect([name_of('0'), name_of('f')]).toEqual(['points', 'points1']);
});

test('a variable also gives way to one that came with a document opened anew', () => {
  connect_editor_parts({ stage: part({ get_next_cv_position: () => ({ x: 0, y: 60 }) }) } as unknown as EditorParts);
  const score = { id: NEW_ID, name: 'score', is_global: true, position: { x: 0, y: 0 } } as VariableRecord;
  project_doc_ops.variable.add_variable(score);
  const doc = open_document();
  project_doc_adapter.setDoc({ ...doc, variables: { ...doc.variables, 0: { ...score, id: '0' } } });
  keep_own_variables_apart();
  expect(open_document().variables).toMatchObject({
    0: { name: 'score' },
    [NEW_ID]: { name: 'score1', position: { y: 60 } },
  });
});

test('a block that waits for a new piece of music does not take that of a co-editor', async () => {
  const take = vi.fn();
  const data: RawMidi = { header: { name: 'Song', tempos: [] }, tracks: [], inst: '', obb: '' };
  compose_piece(take);
  await co_editor_applies(insertOp(['midimusic', 0], [NEW_ID, { id: NEW_ID, name: 'Tune' }]));
  await co_editor_applies(insertOp(['midi_order', 0], NEW_ID));
  await save_painted_piece(data, 0);
  await follow();
  expect(take).toHaveBeenCalledExactlyOnceWith(open_document().midi_order[1]);
});

test('a piece of music that a co-editor edits at the same time is kept beside that of the user', async () => {
  const with_notes = (obb: string): RawMidi => ({ header: { name: 'Song', tempos: [] }, tracks: [], inst: '', obb });
  compose_piece();
  await save_painted_piece(with_notes('begun'), 0);
  await follow();
  const pieces = () => open_document().midimusic.map(([, { name, data }]) => [name, data.obb]);
  const [[id, piece]] = open_document().midimusic as [[string, MidiEntry]];

  edit_piece(id);
  // A new name is no reason for another piece.
  await co_editor_applies(replaceOp(['midimusic', 0, 1, 'name'], true, 'Tune'));
  await save_painted_piece(with_notes('edited'), 0);
  await follow();
  expect(pieces()).toEqual([['Tune', 'edited']]);

  const theirs = JSON.parse(JSON.stringify({ ...piece, data: with_notes('theirs') }));
  edit_piece(id);
  await co_editor_applies(replaceOp(['midimusic', 0, 1], true, theirs));
  await save_painted_piece(with_notes('edited'), 0);
  expect(pieces()).toEqual([['Song', 'theirs']]);

  edit_piece(id);
  // Before the store has followed.
  queue_doc_task(() => save_painted_piece(with_notes('own'), 0));
  await co_editor_applies(
    replaceOp(['midimusic', 0, 1, 'data'], true, JSON.parse(JSON.stringify(with_notes('later')))),
  );
  expect(pieces().toSorted()).toEqual([
    ['Song', 'later'],
    ['Song-1', 'own'],
  ]);
});

test('the name that a save or a release gives does not come after one that is typed then', async () => {
  project_doc_ops.project.set_project_name('Race');
  app_store.dispatch(action_set_project_state({ work_name: 'Moth race' }));
  await follow();
  expect(app_store.get_state().project_state.work_name).toBe('Moth race');
});

test('the switches of one change reach the toolbox together', async () => {
  const dispatch = vi.spyOn(app_store, 'dispatch');
  project_doc_ops.toolbox.set_toolbox_state({ physics2: true, camera: false });
  await follow();
  expect(dispatch).toHaveBeenCalledExactlyOnceWith(action_set_toolbox_flags({ physics2: true, camera: false }));
  dispatch.mockRestore();
});
