// @vitest-environment page

import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { get_client_config } from '#app/config/client_config.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { remove_toast } from '#app/store/toast_state.ts';
import { add_style_url } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { connect_editor_parts, editor_parts } from '#document/editor_parts.ts';
import { open_document } from '#document/open_document.ts';
import type { ActorRecord, VariableRecord } from '#document/project_document.ts';
import { collect_referenced_values } from '#document/references/block_data_references.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { MASCOT } from '#document/testing/open_project.ts';
import { install_midi } from '#features/midi/midi_feature.ts';
import { install_sounds } from '#features/sounds/sounds_feature.ts';
import { action_switch_mode, TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { action_load_tpx_json, action_load_tpxp_jsons } from '#files/load/project_load_actions.ts';
import { files, save_dialog, start_offline_desktop } from '#files/testing/desktop.ts';
import { stored_scripts } from '#runtime/testing/stored_scripts.ts';
import { block, call, set, type TestBlock } from '#vorn/testing';
import { export_save_tpxp } from './export_save_tpxp.ts';
import { install_sprite_packages } from './sprite_packages_feature.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#blocks/engine/workspace/workspace_panel.ts');
vi.mock('#runtime/compile/compile_driver.ts');
vi.mock('#features/sounds/playback/audio_player.ts');

install_sounds();
install_midi();
install_sprite_packages();
beforeAll(start_offline_desktop);

const { dispatch, get_state } = app_store;
const notices = () => get_state().toast_state.toasts.map(({ content }) => content);
const IMAGE = `data:image/png;base64,${'A'.repeat(100)}`;

/** "score" is a global, "@score" a local one, "#score" a list. */
const variables_of = (names: string[], current_entity: string) =>
  Object.fromEntries(
    names.map((id) => [
      id,
      {
        id,
        name: id.replace(/^\W/, ''),
        type: id[0] === '#' ? 'list' : 'any',
        is_global: id[0] !== '@',
        current_entity,
      },
    ]),
  );

function package_of(id: string, variables: string[] = [], more: object = {}, blocks: TestBlock[] = []) {
  const script = [block('start_on_click'), ...variables.map((name) => set(name, 1)), ...blocks];
  const entity = { id, name: id, styles: ['look'], block_data_json: stored_scripts(id, script) };
  const theatre = { entity, styles: { look: { name: 'Look', url: IMAGE } } };
  return { version: 25, theatre, variables: variables_of(variables, id), ...more };
}

function open(more: object = {}, script?: TestBlock[]) {
  const tpx_json = { ...get_new_project_tpx(), variables: {}, ...more };
  if (script) Object.assign(tpx_json.theatre.actors[MASCOT] ?? {}, { block_data_json: stored_scripts(MASCOT, script) });
  dispatch(action_load_tpx_json({ tpx_json }));
  return new Promise<void>((done) => app_events.once('load_tpx_success', done));
}

const imported = () => Object.values(open_document().theatre.actors).filter(({ id }) => id !== MASCOT);
const add = (...tpxp_jsons: unknown[]) => dispatch(action_load_tpxp_jsons({ tpxp_jsons }));
const arrival = (count: number) => vi.waitFor(() => expect(imported()).toHaveLength(count));
const is_asked = () => vi.waitFor(() => expect(get_state().dialog_state.display.confirm_rename).toBe(true));
const question = () => get_state().dialog_state.setting.confirm_rename_dialog_setting;
const variable_names = () => Object.values(open_document().variables).map(({ name }) => name);
const names_used_by = ({ block_data_json }: ActorRecord) =>
  [...collect_referenced_values(block_data_json, 'variable')].map((id) => open_document().variables[id]?.name);

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  for (const { id } of get_state().toast_state.toasts) dispatch(remove_toast(id));
  files.clear();
  save_dialog.mockImplementation((name) => name);
});

test.each([
  [['score'], ['score'], 'btn_combine', ['score']],
  [['score'], ['score'], 'btn_rename', ['score1']],
  [['score', 'score1'], ['score', 'score2'], 'btn_rename', ['score3', 'score2']],
  [['score'], ['@score'], undefined, ['score1']],
  [['@score'], ['score'], undefined, ['score1']],
  [['@score'], ['@score'], undefined, ['score']],
  [['#score'], ['score'], undefined, ['score1']],
] as const)('a project with %j takes %j (%s) as %j', async (own, arriving, answer, used) => {
  await open({ variables: variables_of([...own], MASCOT) });
  add(package_of('Cat', [...arriving]));
  if (answer) await is_asked();
  if (answer) question()?.[answer].callback();
  await arrival(1);
  expect(imported().map(names_used_by)).toEqual([used]);
  expect(variable_names()).toHaveLength(own.length + (answer === 'btn_combine' ? 0 : arriving.length));
});

test('nothing is added when the question is closed, or the project is replaced meanwhile', async () => {
  await open({ variables: variables_of(['score'], MASCOT) });
  add(package_of('Closed', ['score']));
  await is_asked();
  dispatch(close_dialog({ dialog_type: 'confirm_rename' }));
  add(package_of('Late', ['score']));
  await is_asked();
  await open();
  question()?.btn_rename.callback();
  add(package_of('Cat'));
  await arrival(1);
  expect([imported()[0]?.name, variable_names()]).toEqual(['Cat', []]);
});

test('while the user is asked about variables, the project may lose one, and get another', async () => {
  await open({ variables: variables_of(['score'], MASCOT) });
  add(package_of('Cat', ['score', 'lives']));
  await is_asked();
  project_doc_ops.variable.remove_variable('score');
  for (const one of Object.values(variables_of(['lives'], MASCOT)))
    project_doc_ops.variable.add_variable(one as VariableRecord);
  question()?.btn_combine.callback();
  await arrival(1);
  expect([imported().map(names_used_by), variable_names()]).toEqual([[['score', 'lives']], ['lives', 'score']]);
});

test('packages of one import share their globals and go on naming each other, also in covered shadows', async () => {
  await open();
  const cat = package_of('Cat', ['score', '#bag'], {}, [block('self_face_to', { sprite: 'Dog' }, 'face')]);
  const covered = '<shadow type="lists_get"><field name="VAR">#bag</field></shadow>';
  Object.assign(cat.theatre.entity.block_data_json.blocks.face ?? {}, { shadows: { VAR: covered } });
  add(cat, package_of('Dog', ['score']));
  await arrival(2);
  const [first, dog] = imported();
  const face = Object.values(first?.block_data_json.blocks ?? {}).find(({ type }) => type === 'self_face_to');
  expect(face?.fields.sprite).toBe(dog?.id);
  expect(face?.shadows.VAR).toContain(Object.values(open_document().variables).find(({ name }) => name === 'bag')?.id);
  expect(imported().map(names_used_by)).toEqual([['score', 'bag'], ['score']]);
  expect(notices()).toEqual(['backpack/notice/combine_vars_auto']);
});

test.each([
  [[], [['score', 'score1'], ['@score']], [['score2', 'score1'], ['score']]],
  [[], [['#bag', '#bag1'], ['@bag']], [['bag2', 'bag1'], ['bag']]],
  [[], [['score'], ['score1'], ['@score', 'score']], [['score2'], ['score1'], ['score', 'score2']]],
  [['score1'], [['score'], ['@score']], [['score2'], ['score']]],
])('beside a project with %j, packages with %j keep apart what has two names', async (own, arriving, used) => {
  await open({ variables: variables_of(own, MASCOT) });
  add(...arriving.map((names, index) => package_of(`Cat${index}`, names)));
  await arrival(arriving.length);
  expect(imported().map(names_used_by)).toEqual(used);
});

test('an actor reads the variable of another one that comes along, or is there already', async () => {
  await open();
  const reader_of = (sprite: string, attribute: string) => {
    const variables = { [attribute]: { name: 'lives', type: 'any', is_global: false, current_entity: sprite } };
    return package_of('Cat', [], { variables }, [block('wait', { time: block('get_3', { sprite, attribute }) })]);
  };
  const read_by = ({ block_data_json }: ActorRecord) =>
    Object.values(block_data_json.blocks).find(({ type }) => type === 'get_3')?.fields;
  add(reader_of('Dog', '@lives'), package_of('Dog', ['@lives']));
  await arrival(2);
  const [cat, dog] = imported() as [ActorRecord, ActorRecord];
  const [lives, ...others] = Object.values(open_document().variables);
  expect([lives?.current_entity, others]).toEqual([dog.id, []]);
  expect(read_by(cat)).toEqual({ sprite: dog.id, attribute: lives?.id });

  add(reader_of(dog.id, lives?.id ?? ''));
  await arrival(3);
  expect(read_by(imported()[2] as ActorRecord)).toEqual(read_by(cat));
  expect(variable_names()).toEqual(['lives']);
});

test('each refused package is told of, and an old scene among them becomes an actor', async () => {
  await open();
  const entity = { id: 'old', name: 'Old', styles: [], actors: [], blocksXML: '<block type="set_top"/>' };
  add(null, get_new_project_tpx(), package_of('Other', [], { type: 2 }), { version: 18, theatre: { entity } });
  await arrival(1);
  expect(Object.values(imported()[0]?.block_data_json.blocks ?? {})).toMatchObject([{ type: 'set_theatre_layer' }]);
  expect(new Set(notices())).toEqual(
    new Set(['upload_error/source_error', 'open_project_error/bad_project_type', 'project_open_notice/updated_tpxp']),
  );
});

test('sounds and music come once, under names of their own, and no more than 15 pieces', async () => {
  const sound = (id: string) => ({ [id]: { name: 'meow', url: 'data:audio/wav;base64,AAAA' } });
  const piece = (id: string) => [id, { id, name: 'song', data: { header: { tempos: [] }, tracks: [] } }];
  await open({
    audio: { ...sound('own'), b: { name: 'meow(1)' } },
    midimusic: Array.from({ length: 14 }, (_, index) => piece(`own ${index}`)),
  });
  const cat = (...pieces: string[]) =>
    package_of('Cat', [], { audio: { ...sound('new'), ...sound('other') }, midimusic: pieces.map(piece) });
  add(cat('a'));
  await arrival(1);
  expect(notices()).not.toContain('midimusic/midi_panel/outrange');
  add(cat('a', 'b'));
  await arrival(2);
  const { audio, midimusic } = open_document();
  expect(imported().map(({ name }) => name)).toEqual(['Cat', 'Cat(1)']);
  expect(Object.values(audio).map(({ name }) => name)).toEqual(['meow', 'meow(1)', 'meow(2)', 'meow(3)']);
  expect(midimusic.slice(14)).toMatchObject([['a', { name: 'song-1', data: { header: { name: 'song-1' } } }]]);
  expect(notices()).toContain('midimusic/midi_panel/outrange');
});

test.each([
  ['names a public image by URL', 'https://cdn.example/a.png', false, 'https://cdn.example/a.png'],
  ['carries an image that only this computer has', 'http://127.0.0.1:4000/a.png', false, IMAGE],
  ['carries what local services hold for a network', 'http://192.0.2.1:4000/a.png', true, IMAGE],
])('an export %s', async (_, cdn_url, uses_local_services, url) => {
  await open();
  const [id = ''] = open_document().theatre.actors[MASCOT]?.styles ?? [];
  add_style_url(id, IMAGE, cdn_url);
  Object.assign(get_client_config(), { uses_local_services });
  await export_save_tpxp(MASCOT);
  Object.assign(get_client_config(), { uses_local_services: false });
  expect(JSON.parse([...files.values()].join()).theatre.styles[id]).toMatchObject({ url, cdn_url: url });
});

test.each([
  ['procedure_def_no_find', call('elsewhere')],
  ['package/sound_missing', block('play_audio_2', { audio: block('get_audios', { sound_id: 'lost' }) })],
])('an export is refused with %s', async (notice, statement) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  await open({ audio: { lost: { name: 'lost' } } }, [statement]);
  await export_save_tpxp(MASCOT);
  expect([files.size, notices()]).toEqual([0, [notice]]);
});

test('an export names what only the project has, of what the actor uses', async () => {
  const mine = { id: 'cloud-mine', cvid: '1', name: 'high score' };
  const lab = { model_state: { id: 'lab-flowers', model_name: 'Flowers', features: [], classifications: [] } };
  await open(
    {
      cloud_variables: { 'cloud-mine': mine, 'cloud-other': { ...mine, id: 'cloud-other', name: 'votes' } },
      ai_lab: { 'lab-flowers': lab },
    },
    [
      block('cloud_variables_set', { VAR: 'cloud-mine' }),
      block('ai_lab_add_data', { mutation: '<mutation id_="lab-flowers"/>' }),
    ],
  );
  await export_save_tpxp(MASCOT);
  expect(get_state().toast_state.toasts.map(({ content_value }) => content_value)).toEqual([
    { names: 'high score, Flowers' },
  ]);
});

test('of two files that are opened at once, the second meets the actor and the variables of the first', async () => {
  await open();
  add(package_of('Cat', ['score']));
  add(package_of('Cat', ['score']));
  await vi.waitFor(() => expect(get_state().dialog_state.display.confirm_rename).toBe(true));
  question()?.btn_combine.callback();
  await arrival(2);
  expect([imported().map(({ name }) => name), variable_names()]).toEqual([['Cat', 'Cat(1)'], ['score']]);
});

test('a timer that comes with an actor is shown where the package has it', async () => {
  await open();
  const places: unknown[] = [];
  const set_timer_visibility = () => places.push(open_document().theatre.timer.position);
  connect_editor_parts({ stage: Object.assign(Object.create(editor_parts.stage), { set_timer_visibility }) });
  const cat = package_of('Cat');
  Object.assign(cat.theatre, { timer: { position: { x: 10, y: 20 }, scale: 2 } });
  add(cat);
  await arrival(1);
  expect(places).toEqual([{ x: 10, y: 20 }]);
});

test('an actor that comes again does not lie on itself', async () => {
  await open();
  for (const count of [1, 2, 3]) {
    add(package_of('cat'));
    await arrival(count);
  }
  expect(new Set(imported().map(({ x, y }) => `${x} ${y}`)).size).toBe(3);
});

test.each([
  [TuitionMode.STUDENT, true],
  [TuitionMode.TEACHER, false],
])('an actor that a teacher had hidden comes to a %s: it can be edited in class: %s', async (current_mode, is_seen) => {
  await open();
  dispatch(action_switch_mode({ current_mode }));
  const cat = package_of('Cat');
  Object.assign(cat.theatre.entity, { editable_in_tuition_mode: false });
  add(cat);
  await arrival(1);
  dispatch(action_switch_mode({ current_mode: TuitionMode.DEFAULT }));
  expect(imported()[0]?.editable_in_tuition_mode).toBe(is_seen);
});
