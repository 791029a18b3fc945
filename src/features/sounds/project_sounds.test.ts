// @vitest-environment page
import { AxiosError } from 'axios';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { add_audio_url, get_audio_url } from '#assets/resources/audio_url_registry.ts';
import { fetch_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { open_document } from '#document/open_document.ts';
import type { AudioRecord } from '#document/project_document.ts';
import { close_project } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { open_project } from '#document/testing/open_project.ts';
import { hide_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { add_library_sound, add_recorded_sound, add_sound_files } from './add_sounds.ts';
import {
  get_saved_sound_order,
  get_saved_sounds,
  load_document_sound,
  load_project_sounds,
  unload_project_sounds,
} from './audio_resources.ts';
import { AudioPlayer } from './playback/audio_player.ts';
import { collect_sounds_to_upload, note_uploaded_sound } from './sound_uploads.ts';
import { audible, NOISE } from './testing/fake_howler.ts';

vi.mock('howler', () => import('./testing/fake_howler.ts'));
vi.mock('#app/utils/sounds.ts', () => ({ audio_duration: async () => 1 }));
// Mocked without a factory, so a download gives undefined until beforeEach says what each address
// returns.
vi.mock('#assets/resources/image_url_fetcher.ts');
// With `spy` the real function stays in place and its calls are recorded; the sign-in test at the
// end replaces its answer.
vi.mock('#app/ask_to_sign_in.ts', { spy: true });
vi.spyOn(console, 'warn').mockImplementation(() => {});
vi.spyOn(console, 'error').mockImplementation(() => {});

/**
 * Ten times 1024 × 1024 bytes. A file of exactly this size is accepted, and one byte more is
 * refused.
 */
const LIMIT = 10485760;
/**
 * Ninety bytes make 120 base64 letters without `=` at the end. Different contents give different
 * URLs, by which the tests tell sounds apart.
 */
const data_url = (content: string) => `data:audio/wav;base64,${btoa(content.padEnd(90))}`;
const file = (name: string, content = 'sound', type = 'audio/wav') => new File([content], name, { type });
/**
 * An id that is in the order but has no record shows up as undefined, so this checks the list and
 * the records together.
 */
const names = () => open_document().audio_order.map((id) => open_document().audio[id]?.name);
const snackbars = () => app_store.get_state().snackbar_state.snackbars;
/**
 * Cuts the first occurrence of the prefix and leaves a title without it whole, which is why some
 * expected titles still begin with `upload_error/`.
 */
const notices = () => snackbars().map(({ title }) => title?.replace('audio/upload_error/', ''));
/**
 * Looks at the first toast alone, and is false when there is none.
 */
const says_success = () => app_store.get_state().toast_state.toasts[0]?.type === 'success';
const save_to_cdn = vi.spyOn(get_resource_manager(), 'save_to_cdn');

// The store, the loaded sounds and the mocks outlive a test. Each one therefore starts without
// notices and old sounds, in a work that is not shared and a project just opened.
beforeEach(() => {
  // Forgets the calls of the test before, since toHaveBeenCalledOnce counts from here, and gives
  // an answer so that no real upload starts.
  save_to_cdn.mockReset().mockResolvedValue('');
  for (const { id } of snackbars()) app_store.dispatch(hide_snackbar(id));
  unload_project_sounds();
  app_store.dispatch(action_set_project_state({ is_coll_work: false, is_coll_work_connected: false }));
  open_project();
  // The address decides the outcome: `gone` fails, `hotspot` brings an HTML page instead of a
  // sound, and another address brings a WAV file with the address as its content.
  vi.mocked(fetch_image_data_url).mockImplementation(async (url) => {
    if (url.includes('gone')) throw new Error('offline');
    return url.includes('hotspot') ? `data:text/html;base64,${btoa(NOISE)}` : data_url(url);
  });
});

// After the files come the names expected in the project and the titles of the notices. The
// extension is not part of a name, so beat.mp3 clashes with beat.wav and becomes beat(2). Of 25
// letters 20 remain. `a#b` loses its `#` with a notice, while `##` leaves nothing and becomes
// `unnamed` without one.
test.each<[string, File[], string[], string[]]>([
  ['the same name thrice', [file('beat.wav'), file('beat.wav'), file('beat.mp3')], ['beat', 'beat(1)', 'beat(2)'], []],
  ['a long name', [file(`${'a'.repeat(25)}.wav`)], ['a'.repeat(20)], []],
  ['a forbidden character', [file('a#b.wav')], ['ab'], ['name_error']],
  ['only forbidden characters', [file('##.wav')], ['unnamed'], []],
  ['another type', [file('a.ogg', 'sound', 'audio/ogg')], [], ['file_type_error_title']],
  ['a text renamed .mp3', [file('a.mp3', NOISE, 'audio/mpeg')], [], ['file_format_error_title']],
  ['one byte too many', [file('a.wav', 'x'.repeat(LIMIT + 1))], [], ['single_file_over_limit_title']],
  [
    'the largest file and a larger one',
    [file('a.wav', 'x'.repeat(LIMIT + 1)), file('b.wav', 'x'.repeat(LIMIT))],
    ['b'],
    ['multi_files_over_limit_title'],
  ],
])('importing %s', async (_, files, added, told) => {
  await add_sound_files(files);
  // Success is told exactly when something was added, even if another file of the same import was
  // refused, as in the last row.
  expect([names(), notices(), says_success()]).toEqual([added, told, added.length > 0]);
});

// The last column says when the address arrives: `later` is after the sound has been added,
// `first` is before that, and `never` is an upload that fails though the sound is added all the
// same.
test.each([
  ['of its own', {}, 'later'],
  ['that is shared', { is_coll_work: true, is_coll_work_connected: true }, 'first'],
  ['that is shared, without a connection', { is_coll_work: true, is_coll_work_connected: false }, 'never'],
])('a sound in a work %s is uploaded once: %o, %s', async (_, state, upload) => {
  const url = 'https://cdn.example/beat.wav';
  if (upload === 'never') save_to_cdn.mockRejectedValue(new Error('offline'));
  else save_to_cdn.mockResolvedValue(url);
  // `state` is spread last so that it overrides the two defaults; the first row is empty and keeps
  // both false.
  app_store.dispatch(action_set_project_state({ is_coll_work: false, is_coll_work_connected: false, ...state }));
  await add_sound_files([file('beat.wav')]);
  const [sound] = Object.values(open_document().audio);
  // Read as soon as adding ends. Only the connected work must have the address in its record by
  // now, because co-editors get the sound from there.
  expect(sound).toMatchObject({ name: 'beat', cdn_url: upload === 'first' ? url : '' });
  // The upload may start after add_sound_files has ended, hence the wait. The row without a
  // connection tries once too.
  await vi.waitFor(() => expect(save_to_cdn).toHaveBeenCalledOnce());
  await vi.waitFor(() => expect(get_audio_url(sound?.id ?? '')?.cdn_url).toBe(upload === 'never' ? '' : url));
  // A failed upload leaves the sound among those still to be uploaded, and a successful one takes
  // it off that list.
  expect(collect_sounds_to_upload(get_saved_sounds())).toHaveLength(upload === 'never' ? 1 : 0);
});

// Ids are unique within a project only, so the id cannot prove that a late upload belongs to the
// sound now registered under it.
test('an upload that ends in the next project leaves the sound there that has the same id', () => {
  add_audio_url('meow', '', data_url('old'));
  // Collected while the old content is registered, so the upload still describes that content
  // after the registry has changed.
  const [upload] = collect_sounds_to_upload({ meow: {} as AudioRecord });
  unload_project_sounds();
  add_audio_url('meow', '', data_url('new'));
  if (upload) note_uploaded_sound(upload, 'https://cdn.example/old.wav');
  expect(get_audio_url('meow')?.cdn_url).toBe('');
});

// Differs from the `never` row above in the connection alone: there the sound stays and waits for
// its upload, here it is kept out of the project.
test('a sound that co-editors would not get is refused, and the network is blamed', async () => {
  save_to_cdn.mockRejectedValue(new Error('offline'));
  app_store.dispatch(action_set_project_state({ is_coll_work: true, is_coll_work_connected: true }));
  await add_sound_files([file('beat.wav')]);
  expect([names(), notices()]).toEqual([[], ['upload_error/upload_fail']]);
});

test('a recording that is still being added when another project opens is not taken for saved', async () => {
  // Not awaited, so that the project is replaced while the recording is still on its way in.
  const adding = add_recorded_sound(file('take.mp3'), 'take');
  close_project();
  open_project();
  // The caller gets a rejection, not a quiet return, and so cannot report the recording as saved.
  // The new project must stay empty too.
  await expect(adding).rejects.toThrow('closed');
  expect([names(), says_success()]).toEqual([[], false]);
});

test('a failed download does not hold up the sounds queued after it', async () => {
  const take = vi.fn();
  const add = (name: string) => add_library_sound({ name, preview: [`https://cdn.example/${name}`] }, take);
  // Both are queued before either has finished, the failing one first. allSettled keeps this
  // order, so the first status is that of `gone`.
  const adds = ['gone', 'drum'].map(add);
  expect((await Promise.allSettled(adds)).map(({ status }) => status)).toEqual(['rejected', 'fulfilled']);
  expect(Object.values(open_document().audio)).toMatchObject([{ name: 'drum', cdn_url: 'https://cdn.example/drum' }]);
  // `take` may be called after the promise of the add has settled, so its call is waited for
  // separately.
  await vi.waitUntil(() => take.mock.calls.length > 0);
  expect(take).toHaveBeenCalledExactlyOnceWith(open_document().audio_order[0]);
});

test('every sound is saved but those that the decoder refuses, which one notice names', async () => {
  const urls = {
    data: data_url('sound'),
    remote: 'https://cdn.example/remote',
    gone: 'https://cdn.example/gone',
    hotspot: 'https://cdn.example/hotspot',
    noise: data_url(NOISE),
    hiss: data_url(`${NOISE}, either`),
  };
  const ids = Object.keys(urls);
  // Levels are percentages here, as in a saved project. Loading turns 50 into 0.5 and 150 into
  // 1.5, which the check of `data` below relies on.
  const record = (id: string, url: string) => ({
    id,
    name: id,
    effects: [],
    volume: 50,
    playback_rate: 150,
    url,
    cdn_url: '',
  });
  const audio: Record<string, AudioRecord> = Object.fromEntries(
    Object.entries(urls).map(([id, url]) => [id, record(id, url)]),
  );
  open_project({ ...open_document(), audio, audio_order: ids });
  load_project_sounds(audio, 'tpx');
  // Nothing has been decoded yet, so no sound is known to be bad and all six are kept.
  expect(get_saved_sound_order()).toEqual(ids);

  const loaded = () => ids.filter((id) => app_store.get_state().audio_state[id]?.loaded === 'loaded');
  // Four of the six do not load, but there is one notice: it stands for `noise` and `hiss`
  // together, and the two failed downloads add none.
  await vi.waitFor(() => expect([loaded(), notices()]).toEqual([['data', 'remote'], ['file_format_error_title']]));
  // Only sounds whose own data was refused are dropped. `gone` and `hotspot` stay, because a
  // failed download or an HTML page says nothing about the sound itself, and saving must not lose
  // it.
  expect(get_saved_sound_order()).toEqual(['data', 'remote', 'gone', 'hotspot']);
  expect(Object.keys(get_saved_sounds())).toEqual(get_saved_sound_order());
  // The data URL is not written into the saved record; it stays in the registry, from which the
  // upload below takes it.
  expect(get_saved_sounds().data).toEqual({ ...record('data', ''), volume: 0.5, playback_rate: 1.5 });
  // The address survives the failed download, so the sound can still be fetched when the project
  // is opened again.
  expect(get_audio_url('gone')?.cdn_url).toBe(urls.gone);
  // `data` alone has content and no address. The remote sounds have an address already, and the
  // refused ones are not saved.
  expect(collect_sounds_to_upload(get_saved_sounds())).toEqual([{ id: 'data', base64: urls.data, type: 'audio' }]);
});

test('a sound that a lost line has kept back is fetched again, and another project hears nothing of it', async () => {
  // The next attempt waits for a timer; with fake ones the test can run it at once. They are given
  // back even if an expectation fails.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // Fails one request only; the next attempt gets the answer set in beforeEach.
  vi.mocked(fetch_image_data_url).mockRejectedValueOnce(new Error('offline'));
  const levels = { effects: [], volume: 1, playback_rate: 1 };
  const sound = (id: string) => ({ id, name: id, ...levels, url: '', cdn_url: `https://cdn.example/${id}` });
  void load_document_sound(sound('late'));
  await vi.runAllTimersAsync();
  expect(app_store.get_state().audio_state.late).toMatchObject({ loaded: 'loaded', duration: 1 });

  void load_document_sound(sound('gone'));
  // Advancing by zero lets the first request fail without reaching the timer of the next attempt,
  // so the project closes in between.
  await vi.advanceTimersByTimeAsync(0);
  close_project();
  // Forgets the calls so far but keeps the implementation, so a call counted below can only be a
  // new attempt.
  vi.mocked(fetch_image_data_url).mockClear();
  await vi.runAllTimersAsync();
  expect(fetch_image_data_url).not.toHaveBeenCalled();
});

test('what a program plays during the download is heard when it has arrived, and once', async () => {
  // A placeholder for the compiler: the function given to Promise runs at once and puts the real
  // `resolve` here.
  let arrive = (_data: string) => {};
  const download = new Promise<string>((resolve) => {
    arrive = resolve;
  });
  vi.mocked(fetch_image_data_url).mockReturnValueOnce(download);
  const cdn_url = 'https://cdn.example/music';
  void load_document_sound({ id: 'music', name: 'music', effects: [], volume: 1, playback_rate: 1, url: '', cdn_url });
  // Volume and playback are asked for before there is any data, so the player has to remember them
  // until the sound arrives.
  AudioPlayer.set_volume('music', 0.5);
  for (const _ of [1, 2]) AudioPlayer.play('music');
  arrive(data_url('music'));
  // Two calls of play leave one audible sound, at the volume set in the meantime.
  await vi.waitFor(() => expect(audible()).toEqual([{ url: data_url('music'), volume: 0.5, rate: 1 }]));
});

test('two scripts that play a sound before it is decoded both wait for its end', async () => {
  // This sound goes straight into the player and not through the project, so the test removes it
  // itself.
  onTestFinished(() => AudioPlayer.unload('beat'));
  void AudioPlayer.load('beat', data_url('beat'));
  const go_on = vi.fn();
  for (const _ of [1, 2]) AudioPlayer.play('beat', { on_stop: go_on });
  await vi.waitUntil(() => audible().some(({ url }) => url === data_url('beat')));
  // The sound has only just begun. Joining two early plays into one must not count as the end of
  // either, or a script would go on too soon.
  expect(go_on).not.toHaveBeenCalled();
});

test('a list of many sounds is not copied for each that has loaded', async () => {
  const ids = Array.from({ length: 200 }, (_, index) => `beat ${index}`);
  const levels = { effects: [], volume: 1, playback_rate: 1 };
  const sounds = ids.map((id) => [id, { id, name: id, ...levels, url: data_url(id), cdn_url: '' }]);
  // A set compares objects by identity, so its size is the number of different `audio_state`
  // objects that subscribers have seen.
  const lists = new Set<unknown>();
  const unsubscribe = app_store.subscribe(() => lists.add(app_store.get_state().audio_state));
  load_project_sounds(Object.fromEntries(sounds), 'tpx');
  const all = () => Object.values(app_store.get_state().audio_state);
  await vi.waitFor(() => expect(all().filter(({ loaded }) => loaded === 'loaded')).toHaveLength(ids.length));
  unsubscribe();
  // With a new object for each sound there would be at least 200. Fewer than 20 means that loaded
  // sounds are reported in groups, which keeps the cost from growing with the square of the list.
  expect(lists.size).toBeLessThan(20);
});

test('a package adds only the sounds that the project lacks', () => {
  const sound = { id: 'meow', name: 'Meow', effects: [], volume: 100, playback_rate: 100, url: '', cdn_url: '' };
  // The second round brings an id that the project already has, and must change neither the order
  // nor the levels: 100 becomes 1 once and is not divided again.
  for (const _ of [1, 2]) load_project_sounds({ meow: { ...sound, base64_url: data_url('meow') } }, 'tpxp');
  expect(open_document()).toMatchObject({ audio_order: ['meow'] });
  // toEqual would also complain about a `base64_url` left in the record; the content belongs in
  // the registry, as the next line checks.
  expect(open_document().audio.meow).toEqual({ ...sound, volume: 1, playback_rate: 1 });
  expect(get_audio_url('meow')?.base64_url).toBe(data_url('meow'));
});

test('whoever will not sign in is asked once, however many sounds there are', async () => {
  // The status 401 sets this failure apart from the plain `offline` errors above, and leads to the
  // question whether to sign in.
  save_to_cdn.mockRejectedValue(Object.assign(new AxiosError('Unauthorized'), { response: { status: 401 } }));
  app_store.dispatch(action_set_project_state({ is_coll_work: true, is_coll_work_connected: true }));
  vi.mocked(ask_to_sign_in).mockResolvedValue(false);
  await add_sound_files([file('beat.wav'), file('drum.wav')]);
  // Both files meet the same refusal, yet there is one question and one notice for the two.
  expect(ask_to_sign_in).toHaveBeenCalledOnce();
  expect([names(), notices()]).toEqual([[], ['upload_error/upload_fail']]);
});
