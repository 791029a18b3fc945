// @vitest-environment page

import axios from 'axios';
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { ui_config_variants } from '#app/config/ui_config_variants.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { init_ui_config } from '#app/store/common_state.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { remove_toast } from '#app/store/toast_state.ts';
import { sleep } from '#app/utils/sleep.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { add_style_url } from '#assets/resources/style_url_registry.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { set_hidden_categories } from '#blocks/toolbox/hidden_toolbox_lists.ts';
import { note_addition } from '#document/additions.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { open_document } from '#document/open_document.ts';
import type { ActorRecord, AudioRecord, MidiEntry, ProjectDocument, SceneRecord } from '#document/project_document.ts';
import { action_set_project_state } from '#document/project_state.ts';
import type { SavedWork } from '#document/save_request.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { MASCOT, SCENE } from '#document/testing/open_project.ts';
import { save_project } from '#editor/frame/header/save_project.ts';
import { open_history } from '#features/cloud/history/open_history.ts';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { ensure_work_saved } from '#features/cloud_variables/panel/open_cloud_dialogs.tsx';
import { install_midi } from '#features/midi/midi_feature.ts';
import { install_painter } from '#features/painter/painter_feature.ts';
import { show_qr_code } from '#features/publishing/share/show_qr_code.ts';
import { show_after_save } from '#features/publishing/show_after_save.ts';
import { offer_local_save } from '#features/realtime/session/coll_dialogs.ts';
import { add_menu_items } from '#features/sounds/add_menu.ts';
import { install_sounds } from '#features/sounds/sounds_feature.ts';
import tavlon from '#locales/en_US/tavlon.json';
import type { FsHelper } from '#main/desktop_api.ts';
import { action_set_run_state, RunType } from '#runtime/control/run_state.ts';
import { stored_scripts } from '#runtime/testing/stored_scripts.ts';
import { block } from '#vorn/testing';
import { action_set_cancel_resource_state, action_set_load_resource_state } from './load/load_progress_state.ts';
import { open_project } from './load/open_project.ts';
import { action_load_tpx_by_file, action_load_tpx_json } from './load/project_load_actions.ts';
import { after_unsaved_question } from './save/after_unsaved_question.ts';
import { export_save } from './save/export_save.ts';
import { tell } from './save/failure_notices.ts';
import { run_next_step_error, set_task_func } from './save/next_step_task.ts';
import { save_to_file_and_cloud } from './save/save_to_file_and_cloud.ts';
import { get_save_mark, is_unsave_tpx, set_saved_mark } from './save/saved_mark.ts';
import { init_timed_save } from './save/timed_auto_save.ts';
import { add_unsave_hint } from './save/unsaved_question.ts';
import { files, save_dialog, start_offline_desktop } from './testing/desktop.ts';

vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#blocks/engine/workspace/workspace_panel.ts');
vi.mock('#runtime/compile/compile_driver.ts');

install_sounds();
install_midi();
install_painter();

beforeAll(start_offline_desktop);

const { dispatch, get_state } = app_store;
const notices = () => get_state().toast_state.toasts.map(({ content }) => content);
const is_idle = () => vi.waitFor(() => expect(get_state().loader_state.is_show).toBe(false));

async function open(path: string, tpx?: unknown) {
  if (tpx) files.set(path, typeof tpx === 'string' ? tpx : JSON.stringify(tpx));
  const is_open = new Promise<void>((done) => app_events.once('load_tpx_success', done));
  void open_project({ path });
  await is_open;
  // It counts as saved from the next task on.
  await sleep();
  expect(is_unsave_tpx()).toBe(false);
}

/** Presses a button of the question that is open. */
function question() {
  const { display, setting } = get_state().dialog_state;
  return display.confirm && setting.confirm_dialog_setting?.tip;
}

function answer(place: 'left' | 'mid' | 'right') {
  const setting = get_state().dialog_state.setting.confirm_dialog_setting;
  setting?.[`btn_${place}`]?.callback();
}

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  files.clear();
  for (const { id } of get_state().toast_state.toasts) dispatch(remove_toast(id));
  dispatch(close_dialog({ dialog_type: 'confirm' }));
  dispatch(action_set_load_resource_state({ is_cancel: false }));
  save_dialog.mockReset();
  await open('/a.tpx4', get_new_project_tpx());
});

test('a damaged file opens repaired, and is written as one line that needs no network', async () => {
  const tpx = get_new_project_tpx();
  const { scenes, actors } = tpx.theatre;
  scenes.second = { ...scenes[SCENE], id: 'second', group_order: [] } as unknown as SceneRecord;
  actors[MASCOT] = { ...actors[MASCOT], name: undefined, x: undefined, y: undefined } as unknown as ActorRecord;
  tpx.theatre.groups = {};
  tpx.midimusic = ['march', 'waltz'].map((id) => [id, { id, name: id } as MidiEntry]);
  tpx.midi_order = ['gone', 'march'];
  await open('/b.tpx4', tpx);
  expect(get_state().theatre_state.scenes_order).toEqual([SCENE, 'second']);
  expect(get_state().midi_state.midi_order).toEqual(['waltz', 'march']);
  expect(get_state().theatre_state.actors[MASCOT]).toMatchObject({ name: '新的作品', x: 0, y: 0 });

  expect(await export_save(true)).toBe(true);
  const text = files.get('/b.tpx4') ?? '';
  expect(text).not.toMatch(/\n|base64_url/);
  const written: ProjectDocument = JSON.parse(text);
  expect(written).toMatchObject({ version: 25, application_version: '4.11.15' });
  for (const { url } of Object.values(written.theatre.styles)) expect(url).toMatch(/^data:image/);
  // Each scene has a background of its own.
  expect(Object.keys(written.theatre.styles)).toHaveLength(7);
});

test.each([
  { midimusic: {} },
  { variables: { gone: null }, cloud_variables: { gone: null, nameless: { cvid: '1' } } },
  { version: 20, variables: { gone: null } },
  { version: 21, midimusic: {} },
  { variable_order: {}, audio_order: 0 },
  { application_version: 4 },
])('a file with %j opens', async (damage) => {
  await open('/b.tpx4', { ...get_new_project_tpx(), ...damage });
  expect(open_document()).toMatchObject({ midimusic: [], variable_order: [], audio_order: [] });
  expect(open_document().cloud_variables).toEqual({});
});

test('a project opens though the scripts to be shown first cannot be built', async () => {
  const select_workspace_by_id = vi.mocked(workspace_panel.select_workspace_by_id).mockClear();
  select_workspace_by_id.mockImplementationOnce(() => {
    throw new Error('Malformed XML');
  });
  await open('/b.tpx4', { ...get_new_project_tpx(), project_name: 'Half' });
  expect(select_workspace_by_id).toHaveBeenCalled();
  expect(get_state().project_state.work_name).toBe('Half');
  expect(notices()).toContain('open_project_error/invalid_blocks');
});

const rename = (name: string) => project_doc_ops.actor.set_actor_props(MASCOT, { name });

test.each<[what: string, content: string | undefined, notice: string]>([
  ['a project of another kind', '{"type":2,"version":25,"theatre":{}}', 'open_project_error/bad_project_type'],
  ['a text that breaks off', '{', 'upload_error/source_error'],
  ['a text that is no project', '{"name":"x"}', 'upload_error/source_error'],
  ["a package by a project's name", '{"version":25,"theatre":{"entity":{}}}', 'upload_error/source_error'],
  ['an empty file', '', 'open_project_error/empty_file'],
  ['a folder', undefined, 'open_project_error/unreadable_file'],
])('%s is refused, and the open project can be edited and saved', async (_, content, notice) => {
  rename('Cat');
  if (content !== undefined) files.set('/bad.tpx4', content);
  void open_project({ path: '/bad.tpx4' });
  await vi.waitFor(() => expect(notices()).toEqual([notice]));
  await is_idle();
  rename('Dog');
  expect(is_unsave_tpx()).toBe(true);
  await export_save(true);
  expect(files.get('/bad.tpx4')).toBe(content);
  expect(JSON.parse(files.get('/a.tpx4') ?? '').theatre.actors[MASCOT].name).toBe('Dog');
});

test('a project that is too old is refused in words, and one of a newer editor opens only when it is wanted', async () => {
  const before = open_document();
  dispatch(action_load_tpx_json({ tpx_json: { ...get_new_project_tpx(), version: 10 } }));
  await vi.waitFor(() => expect(question()).toBe('tpx_dialog/version_too_low_tip'));
  answer('right');
  await is_idle();
  const newer = { ...get_new_project_tpx(), version: 26, project_name: 'From tomorrow' };
  for (const wanted of [false, true]) {
    dispatch(action_load_tpx_json({ tpx_json: newer }));
    await vi.waitFor(() => expect(question()).toBe('tpx_dialog/tpx_version_higher_tips'));
    expect(open_document()).toBe(before);
    answer(wanted ? 'right' : 'left');
    await is_idle();
  }
  expect(get_state().project_state.work_name).toBe('From tomorrow');
});

test('saving writes to the file of the project that is open, and asks when there is none', async () => {
  files.set('/chosen.tpx4', JSON.stringify({ ...get_new_project_tpx(), midimusic: {} }));
  dispatch(action_load_tpx_by_file({ file: new File([], 'chosen.tpx4') }));
  await is_idle();
  await export_save(true);
  expect(JSON.parse(files.get('/chosen.tpx4') ?? '').midimusic).toEqual([]);

  files.set('/chosen.tpx4', 'old');
  dispatch(action_load_tpx_json({ tpx_json: get_new_project_tpx() }));
  await is_idle();
  save_dialog.mockReturnValue('/new.tpx4');
  await export_save(true);
  await export_save(true);
  expect(save_dialog).toHaveBeenCalledTimes(1);
  expect(files.get('/chosen.tpx4')).toBe('old');
});

test('who saves before closing but names no file stays in the editor', async () => {
  const quit = vi.fn();
  dispatch(action_load_tpx_json({ tpx_json: get_new_project_tpx() }));
  await is_idle();
  rename('Cat');
  for (const path of [undefined, '/cat.tpx4']) {
    save_dialog.mockReturnValue(path);
    set_task_func(quit);
    add_unsave_hint();
    answer('right');
    await export_save(true, false);
    expect(quit).toHaveBeenCalledTimes(path ? 1 : 0);
  }
});

test.each([
  ['not asked when friends have', true, 1],
  ['asked again when nobody else has', false, 0],
])('whoever saves and leaves is %s what is edited meanwhile', async (_, is_coll_work_connected, leaves) => {
  const leave = vi.fn();
  dispatch(action_load_tpx_json({ tpx_json: get_new_project_tpx() }));
  await is_idle();
  dispatch(action_set_project_state({ is_coll_work_connected }));
  rename('Cat');
  save_dialog.mockImplementation(() => {
    rename('Dog');
    return '/new.tpx4';
  });
  after_unsaved_question(leave);
  answer('right');
  await vi.waitFor(() => expect(leave.mock.calls.length || get_state().dialog_state.display.confirm).toBeTruthy());
  expect(leave).toHaveBeenCalledTimes(leaves);
});

test('whoever leaves while something is still being added is asked, and a save waits for it', async () => {
  const leave = vi.fn();
  let add = () => {};
  void note_addition(new Promise<void>((done) => (add = done)).then(() => rename('Cat')));
  after_unsaved_question(leave);
  expect(leave).not.toHaveBeenCalled();
  answer('right');
  await sleep();
  expect(files.get('/a.tpx4')).not.toContain('"Cat"');
  add();
  await vi.waitFor(() => expect(leave).toHaveBeenCalledOnce());
  expect(files.get('/a.tpx4')).toContain('"Cat"');
});

test('the question whether to save goes on with its own step, whatever becomes of other saves meanwhile', () => {
  const [quit, other] = [vi.fn(), vi.fn()];
  set_task_func(quit);
  add_unsave_hint();
  run_next_step_error();
  set_task_func(other);
  answer('mid');
  expect([quit.mock.calls.length, other.mock.calls.length]).toEqual([1, 0]);
});

test.each<[what: string, add: () => void]>([
  ['a piece of music', () => project_doc_ops.midimusic_op.add_midimusic({ id: 'song', name: 'Song' } as MidiEntry, 0)],
  ['an extension', () => project_doc_ops.toolbox.set_toolbox_state({ physics: true })],
  ['a category hidden from students', () => set_hidden_categories(['pen'])],
  ['a timer in another place', () => project_doc_ops.timer.add_timer({ x: 10, y: 20 }, 1)],
  [
    'a repainted costume',
    () => add_style_url(Object.keys(open_document().theatre.styles)[0] ?? '', 'data:image/png;base64,QUFB'),
  ],
])('%s alone is a change, which the timed save does not write with nobody signed in', async (_, add) => {
  vi.useFakeTimers();
  try {
    init_timed_save();
    const before = files.get('/a.tpx4');
    add();
    await vi.advanceTimersByTimeAsync(300_000);
    expect(files.get('/a.tpx4')).toBe(before);
    expect(is_unsave_tpx()).toBe(true);
  } finally {
    vi.useRealTimers();
  }
});

test('a timed save that was due leaves a project alone that has become shared', async () => {
  vi.useFakeTimers();
  try {
    dispatch(action_set_user_info_state({ user_id: '1' }));
    dispatch(action_set_project_state({ work_id: '7' }));
    init_timed_save();
    dispatch(action_set_project_state({ is_coll_work: true }));
    init_timed_save();
    const before = files.get('/a.tpx4');
    rename('Dog');
    await vi.advanceTimersByTimeAsync(300_000);
    expect(files.get('/a.tpx4')).toBe(before);
  } finally {
    vi.useRealTimers();
    dispatch(action_set_user_info_state({ user_id: '' }));
  }
});

test('a project without lists of messages keeps those of its scripts when one is added; a run tidies them unnoticed', async () => {
  const { broadcasts, ...tpx } = get_new_project_tpx();
  const sent = ['go', 'stop'].map((MESSAGE) => [
    block('self_broadcast', { message: block('broadcast_input', { MESSAGE }) }),
  ]);
  Object.assign(tpx.theatre.actors[MASCOT] ?? {}, { block_data_json: stored_scripts(MASCOT, ...sent) });
  await open('/b.tpx4', tpx);
  broadcast_manager.add_broadcast('new');
  expect(open_document().broadcasts[SCENE]).toEqual(['go', 'stop', 'new']);
  await export_save(true);

  project_doc_ops.broadcast.updata_broadcast(SCENE, ['go', 'stop']);
  expect(is_unsave_tpx()).toBe(false);
});

test.each([
  ['stays while a script without a hat has a timer block', RunType.stop, 'set_timer_state', true],
  ['goes when no script has one', RunType.stop, 'self_appear', false],
  ['is left alone during a run', RunType.global, 'self_appear', true],
])('at a save the timer %s', async (_, run_type, type, is_kept) => {
  const tpx = get_new_project_tpx();
  const timer = { position: { x: 5, y: 6 }, scale: 2 };
  Object.assign(tpx.theatre, { timer });
  Object.assign(tpx.theatre.actors[MASCOT] ?? {}, { block_data_json: stored_scripts(MASCOT, [block(type)]) });
  await open('/b.tpx4', tpx);
  dispatch(action_set_run_state(run_type));
  expect(await export_save(true)).toBe(true);
  dispatch(action_set_run_state(RunType.stop));
  expect(JSON.parse(files.get('/b.tpx4') ?? '').theatre.timer).toEqual(is_kept ? timer : {});
});

test.each([
  ['Cancel', false, 'theirs', undefined],
  ['Replace it', true, 'mine', undefined],
  ['Save as new file', true, 'theirs', 'mine'],
])('a file that was changed elsewhere: "%s"', async (choice, is_saved, old_file, new_file) => {
  files.delete('/new.tpx4');
  save_dialog.mockImplementation((name) => (name === 'mine-Copy' ? '/new.tpx4' : undefined));
  await open('/b.tpx4', { ...get_new_project_tpx(), project_name: 'mine' });
  files.set('/b.tpx4', '{"project_name":"theirs"}');
  const saving = export_save(true);
  const find_button = () => [...document.querySelectorAll('button')].find((one) => one.textContent === choice);
  await vi.waitFor(() => expect(find_button()).toBeDefined());
  find_button()?.click();
  expect(await saving).toBe(is_saved);
  const name_in = (path: string) => (files.has(path) ? JSON.parse(files.get(path) ?? '').project_name : undefined);
  expect([name_in('/b.tpx4'), name_in('/new.tpx4')]).toEqual([old_file, new_file]);
});

test('by the clock the work reaches the cloud, and nobody is asked about a file that was changed elsewhere', async () => {
  const cloud = vi.fn(async () => undefined);
  connect_editor_parts({ save_to_cloud: cloud });
  const question = () => document.body.textContent?.split('Replace it').length;
  await open('/b.tpx4', get_new_project_tpx());
  dispatch(init_ui_config(ui_config_variants.tavlon4_desktop as never));
  dispatch(action_set_user_info_state({ is_login: true, user_id: '1' }));
  dispatch(action_set_project_state({ work_id: '7' }));
  vi.useFakeTimers();
  try {
    init_timed_save();
    rename('Cat');
    await vi.advanceTimersByTimeAsync(300_000);
    await vi.waitFor(() => expect(cloud).toHaveBeenCalledOnce());
    expect(files.get('/b.tpx4')).toContain('"Cat"');
    files.set('/b.tpx4', 'theirs');
    const none = question();
    for (const saves of [2, 3]) {
      await vi.advanceTimersByTimeAsync(300_000);
      await vi.waitFor(() => expect(cloud).toHaveBeenCalledTimes(saves));
    }
    expect(question()).toBe(none);

    // Nor does it wait for somebody who has been asked, and has left.
    const saving = export_save(true);
    await vi.waitFor(() => expect(question()).toBe(Number(none) + 1));
    await vi.advanceTimersByTimeAsync(600_000);
    expect([cloud.mock.calls.length, question()]).toEqual([5, Number(none) + 1]);
    [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Cancel')?.click();
    expect([await saving, files.get('/b.tpx4')]).toEqual([false, 'theirs']);
  } finally {
    vi.useRealTimers();
    connect_editor_parts({ save_to_cloud: async () => undefined });
    dispatch(action_set_user_info_state({ is_login: false, user_id: '' }));
    dispatch(init_ui_config(ui_config_variants.tavlon4_desktop_offline as never));
  }
});

describe('with the cloud', () => {
  const cloud = vi.fn(async (): Promise<SavedWork | undefined> => undefined);
  beforeEach(async () => {
    await open('/b.tpx4', get_new_project_tpx());
    connect_editor_parts({ save_to_cloud: cloud.mockClear() });
    dispatch(init_ui_config(ui_config_variants.tavlon4_desktop as never));
  });
  afterEach(() => {
    connect_editor_parts({ save_to_cloud: async () => undefined });
    dispatch(action_set_user_info_state({ is_login: false, user_id: '' }));
    dispatch(init_ui_config(ui_config_variants.tavlon4_desktop_offline as never));
  });

  test('who saves and leaves can go when the file has all, or only the cloud', async () => {
    dispatch(action_set_user_info_state({ is_login: true, user_id: '1' }));
    const leave = vi.fn();
    rename('Cat');
    after_unsaved_question(leave);
    answer('right');
    await vi.waitFor(() => expect(question()).toBe('project_unsave/only_in_file'));
    expect(files.get('/b.tpx4')).toContain('"Cat"');
    expect(leave).not.toHaveBeenCalled();
    answer('right');
    expect(leave).toHaveBeenCalledOnce();

    // The file is protected, and the user chooses no other.
    const write = vi.spyOn(window.FS as FsHelper, 'write_file').mockImplementation(() => {
      throw new Error('EROFS');
    });
    cloud.mockImplementationOnce(async () => {
      set_saved_mark(get_save_mark());
      return {} as SavedWork;
    });
    rename('Dog');
    after_unsaved_question(leave);
    answer('right');
    await vi.waitFor(() => expect(leave).toHaveBeenCalledTimes(2));
    write.mockRestore();
  });

  test.each([
    ['out of reach', undefined],
    ['within reach', {} as SavedWork],
  ])('%s, who is asked about a file that somebody else has written, and cancels, stays', async (_, work) => {
    dispatch(action_set_user_info_state({ is_login: true, user_id: '1' }));
    rename('Cat');
    await save_project();
    files.set('/b.tpx4', 'theirs');
    cloud.mockImplementationOnce(async () => {
      if (work) set_saved_mark(get_save_mark());
      return work;
    });
    const leave = vi.fn();
    after_unsaved_question(leave);
    answer('right');
    const find_cancel = () => [...document.querySelectorAll('button')].find((one) => one.textContent === 'Cancel');
    await vi.waitFor(() => expect(find_cancel()).toBeDefined());
    find_cancel()?.click();
    await vi.waitFor(() => expect(cloud).toHaveBeenCalledTimes(2));
    await sleep();
    expect(question()).toBeFalsy();
    expect(leave).not.toHaveBeenCalled();
  });

  test.each([
    ['publishing', () => show_after_save('release')],
    ['the history', open_history],
    ['cloud data', ensure_work_saved],
  ])('a save for %s leaves the file as it is', async (_, open_panel) => {
    const ask = vi.spyOn(axios, 'request').mockRejectedValue(new Error('Network Error'));
    dispatch(action_set_user_info_state({ is_login: true, user_id: '1' }));
    const before = files.get('/b.tpx4');
    rename('Cat');
    await open_panel();
    expect(ask).toHaveBeenCalled();
    expect(files.get('/b.tpx4')).toBe(before);
    ask.mockRestore();
    dispatch(close_dialog({ dialog_type: 'save_fail' }));
  });

  test('the copy of edits that had to give way to those of a friend is not written over', async () => {
    dispatch(action_set_user_info_state({ is_login: true, user_id: '1' }));
    save_dialog.mockReturnValue('/mine.tpx4');
    rename('Mine');
    const settled = offer_local_save();
    const find_button = () =>
      [...document.querySelectorAll('button')].find(
        ({ textContent }) => textContent === tavlon['header/save_to_local'],
      );
    await vi.waitFor(() => expect(find_button()).toBeDefined());
    find_button()?.click();
    await settled;
    rename('Theirs');
    await save_project();
    expect(cloud).toHaveBeenCalledOnce();
    expect(files.get('/mine.tpx4')).toContain('"Mine"');
  });

  test('who has no account is offered one only at the first save to a file', async () => {
    for (const name of ['Cat', 'Dog']) {
      rename(name);
      await save_project();
      expect(files.get('/b.tpx4')).toContain(name);
    }
    const write = vi.spyOn(window.FS as FsHelper, 'write_file').mockImplementation(() => {
      throw new Error('EROFS');
    });
    save_dialog.mockReturnValueOnce(undefined);
    await save_project();
    expect(write).toHaveBeenCalledOnce();
    write.mockRestore();
    expect(cloud).toHaveBeenCalledOnce();
  });
});

test('what is edited while the user chooses a file is not in it, and stays unsaved', async () => {
  save_dialog.mockImplementation(() => {
    rename('Cat');
    return '/new.tpx4';
  });
  expect(await export_save()).toBe(true);
  expect(files.get('/new.tpx4')).not.toContain('"Cat"');
  expect(is_unsave_tpx()).toBe(true);
});

test.each([
  ['', false, ['project/client/cannot_write_file']],
  ['/stick.tpx4', true, ['project/client/success_save_to_local', 'project/client/cannot_write_file']],
  ['/full.tpx4', false, ['project/client/failed_save_to_local', 'project/client/cannot_write_file']],
])('a file that cannot be written over leads to another place: "%s"', async (place, is_saved, told) => {
  await open('/protected.tpx4', get_new_project_tpx());
  rename('Cat');
  const write = vi.spyOn(window.FS as FsHelper, 'write_file').mockImplementation(() => {
    throw new Error('EACCES: permission denied');
  });
  save_dialog.mockImplementation(() => {
    if (place === '/full.tpx4') throw new Error('ENOSPC: no space left on device');
    return place;
  });
  expect(await export_save(true)).toBe(is_saved);
  write.mockRestore();
  expect(notices()).toEqual(told);
  expect(is_unsave_tpx()).toBe(!is_saved);
  expect(window.FS?.get_path()).toBe(is_saved ? place : '/protected.tpx4');
});

test('what was said of a failed save does not outlive one to a file', async () => {
  tell({ content: 'save_fail/signed_out' });
  save_dialog.mockReturnValue('/kept.tpx4');
  await export_save();
  const shown = get_state().toast_state.toasts.filter(({ closed }) => !closed);
  expect(shown.map(({ content }) => content)).toEqual(['project/client/success_save_to_local']);
});

test('who gives up a project that is being built gets a blank one without a notice', async () => {
  const reset = vi.spyOn(get_resource_manager(), 'reset').mockClear();
  reset.mockReturnValueOnce(new Promise<never>(() => {}));
  dispatch(action_load_tpx_json({ tpx_json: { ...get_new_project_tpx(), project_name: 'Slow' } }));
  await vi.waitFor(() => expect(reset).toHaveBeenCalled());
  dispatch(action_set_cancel_resource_state());
  await is_idle();
  expect(get_state().project_state.work_name).toBe('Blank project');
  expect(notices()).toEqual([]);
});

test('of two projects opened at once the later one is there, whole', async () => {
  const slow = { ...get_new_project_tpx(), project_name: 'Slow' };
  let come_back = () => {};
  const reset = vi.spyOn(get_resource_manager(), 'reset').mockClear();
  reset.mockImplementationOnce(
    () =>
      new Promise<undefined>((done) => {
        come_back = () => done(undefined);
      }),
  );
  dispatch(action_load_tpx_json({ tpx_json: slow }));
  await vi.waitFor(() => expect(reset).toHaveBeenCalled());
  dispatch(action_load_tpx_json({ tpx_json: { ...get_new_project_tpx(), type: 2 } }));
  await vi.waitFor(() => expect(notices()).toEqual(['open_project_error/bad_project_type']));
  expect(get_state().loader_state.is_show).toBe(true);
  dispatch(action_load_tpx_json({ tpx_json: { ...get_new_project_tpx(), project_name: 'Later' } }));
  await is_idle();
  const later = open_document();
  come_back();
  // The earlier one would go on within this task.
  await sleep();
  expect(open_document()).toBe(later);
  expect(get_state().project_state.work_name).toBe('Later');
});

test('a save that ends when another project is open writes its own project to its file, and saves no other', async () => {
  const cloud = vi.fn(async () => undefined);
  connect_editor_parts({ save_to_cloud: cloud });
  const next = JSON.stringify({ ...get_new_project_tpx(), project_name: 'B' });
  files.set('/b.tpx4', next);
  let go_on = (_: unknown) => {};
  vi.spyOn(get_resource_manager(), 'get_from_indexed_db').mockImplementation(
    () =>
      new Promise((done) => {
        go_on = done;
      }),
  );
  project_doc_ops.audio.add_audio({ id: 'meow', name: 'Meow' } as AudioRecord);
  const save = save_to_file_and_cloud({});
  const waiting = export_save(true);
  await open('/b.tpx4');
  go_on(null);
  await save;
  expect(await waiting).toBe(false);
  expect(cloud).not.toHaveBeenCalled();
  expect(JSON.parse(files.get('/a.tpx4') ?? '').audio).toHaveProperty('meow');
  expect(files.get('/b.tpx4')).toBe(next);
  expect(window.FS?.get_path()).toBe('/b.tpx4');
});

test('the offline mode records without an account, and offers no sign-in where it needs one', async () => {
  vi.stubGlobal('isSecureContext', true);
  add_menu_items()
    .find(({ text }) => text === 'audio/audio_panel/record')
    ?.on_click?.({} as never);
  await show_qr_code();
  expect(get_state().dialog_state.all_show_dialog).toEqual(['recording']);
  expect(notices()).toContain('sign_in_dialog/offline');
  dispatch(close_dialog({ dialog_type: 'recording' }));
});
