/*
 * Saves a project through the program's own cloud save while requests to local test services fail
 * in chosen ways, then reads the works back from the services. Requests sent through axios and
 * HEAD requests by fetch are numbered in `sent`, where `planned` can strike one of them; beneath
 * that, `version_fault` can strike one version each time it is sent. The user, the project and
 * these plans are shared by the whole module, so a scenario starts with `prepare`, directly or
 * through `save_first`. The tests then retry as the failure dialog would, and compare the stored
 * works and the messages shown.
 */
import { readFileSync } from 'node:fs';
import { isDeepStrictEqual } from 'node:util';
import axios, { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';
import { beforeAll, expect, test, vi } from 'vitest';
import { type ClientConfig, load_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { remove_toast } from '#app/store/toast_state.ts';
import { add_style_url, remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import { close_project, new_project_info, set_project_info } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import type { SaveRequest } from '#document/save_request.ts';
import { MASCOT, open_project } from '#document/testing/open_project.ts';
import { image } from '#document/testing/page_images.ts';
import { cloud_save_hooks } from '#features/cloud/save/cloud_save_hooks.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { keep_deleted_work } from '#features/cloud/save/store_version.ts';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { sync_after_save } from '#features/cloud_variables/edit_cloud_variables.ts';
import { local_config } from '../../../services/local_config.ts';
import { start_test_services, type TestServices } from '../../../services/testing.ts';

// Vitest lifts these mocks above the imports, so the save code already gets the replacements when
// it loads.
vi.mock('#stage/facade/stage_facade.ts', () => import('#stage/testing/no_stage.ts'));
vi.mock('#document/builders/generate_preview.ts', () => ({ generate_preview: async () => image('cover') }));
// Waits that go through this module end at once, so repeated attempts cost no real time.
vi.mock('#app/utils/sleep.ts', () => ({ sleep: async () => {} }));

const { dispatch, get_state } = app_store;
let services: TestServices;
/**
 * `prepare` replaces the user for each scenario; the axios adapter reads this variable when a
 * request is sent.
 */
let user: ReturnType<TestServices['add_user']>;

/**
 * Sends the real request when it is called. Until then the server has seen nothing.
 */
type Deliver = () => Promise<AxiosResponse>;
const network_error = () => new AxiosError('', 'ERR_NETWORK');

/** What may happen to a request. One that is late arrives when all is over. */
const faults = {
  // `deliver` is not called, so the server never learns of the request.
  async 'is lost'() {
    throw network_error();
  },
  // The server has done its part, yet the client gets the same error as for a lost request and
  // can't tell the two apart.
  async 'loses its answer'(deliver: Deliver) {
    await deliver();
    throw network_error();
  },
  // The request is kept back, and the test delivers it after the retry, when newer work may
  // already be stored.
  async 'is late'(deliver: Deliver) {
    late.push(deliver);
    throw new AxiosError('', 'ETIMEDOUT');
  },
  // The server succeeds and its real answer comes back under status 502. The adapter was to settle
  // the request, so the error has to be thrown here.
  async 'is answered with an error'(deliver: Deliver) {
    const response = { ...(await deliver()), status: 502 };
    throw new AxiosError('', 'ERR_BAD_RESPONSE', response.config, undefined, response);
  },
};
type Fault = keyof typeof faults;

const late: Deliver[] = [];
/**
 * Names of the requests in the order they were sent; the index of a name is the number that
 * `planned.request` refers to.
 */
let sent: string[] = [];
let planned: { request: number; fault: Fault } | undefined;

/**
 * `push` returns the new length, so the first request gets number 0. Only the planned number is
 * struck: if the save repeats that request, the repeat has a higher number and goes through.
 */
async function over_the_network(name: string, deliver: Deliver) {
  const number = sent.push(name) - 1;
  return planned?.request === number ? faults[planned.fault](deliver) : deliver();
}

/** What happens to the next version that is sent, as often as it comes. */
let version_fault: { url?: string; happens(deliver: Deliver): Promise<AxiosResponse> } | undefined;

/**
 * The first version to come fixes `url` when it is unset. Later attempts with the same `work_url`
 * meet the fault again, while a version with another one is delivered.
 */
async function with_version_fault({ data, url }: InternalAxiosRequestConfig, deliver: Deliver) {
  if (!version_fault || !url?.endsWith('/r2/work')) return deliver();
  // The adapter gets the body after axios has turned it into JSON text, so it is parsed here.
  const { work_url } = JSON.parse(data);
  version_fault.url ??= work_url;
  return version_fault.url === work_url ? version_fault.happens(deliver) : deliver();
}

// The services start first because the location and the client configuration are both built from
// their URL.
beforeAll(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  services = await start_test_services([]);
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('location', new URL(services.url));
  vi.stubGlobal('history', { replaceState() {} });
  vi.stubGlobal('navigator', { userAgent: '', onLine: true });
  const config = local_config(readFileSync('resources/client_config.json', 'utf8'), services.url);
  await load_client_config(config as ClientConfig);
  // Both originals are taken before they are replaced below; otherwise the stubbed `fetch` would
  // call itself.
  const [send, { fetch }] = [axios.getAdapter('http'), globalThis];
  axios.defaults.adapter = (config: InternalAxiosRequestConfig) => {
    // The cookie is set when the request is made, so one that is delivered late still belongs to
    // the user who sent it.
    config.headers.set('cookie', user.headers.cookie);
    // Cuts off what follows `putb64` or `sync`, so that a path ending in `/sync/12` is listed as
    // ending in `/sync`.
    const path = new URL(config.url ?? '').pathname.replace(/(putb64|sync)\/.*/, '$1');
    // Numbering comes before the version fault, so a version that fails there is counted in `sent`
    // as well.
    return over_the_network(`${config.method} ${path}`, () => with_version_fault(config, () => send(config)));
  };
  // Only HEAD requests are counted and can fail. Other fetches, such as the reading of stored
  // files in `read_works`, go straight through.
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) =>
    init?.method === 'HEAD' ? over_the_network('head', () => fetch(url, init) as never) : fetch(url, init),
  );
  cloud_save_hooks.add({ cloud_variables: { saved: sync_after_save } });
  dispatch(action_set_user_info_state({ is_login: true }));
  // Vitest calls the returned function after the last test, which shuts the services down.
  return () => services[Symbol.asyncDispose]();
});

/**
 * The name of this actor marks the state of the project: `read_works` finds it again in the stored
 * file and so shows which state was saved.
 */
const rename = (name: string) => project_doc_ops.actor.set_actor_props(MASCOT, { name });

/** A project with something for each request that a save may need. */
function open_new_project() {
  // The project and the style URLs outlive a scenario, so those of the one before are cleared
  // first.
  close_project();
  remove_style_urls();
  set_project_info(new_project_info({ project_name: 'Game' }));
  open_project();
  // The first style gets just an image, the second also a URL at the services, so a save meets
  // both cases.
  const [style = '', other = ''] = Object.keys(open_document().theatre.styles);
  add_style_url(style, image(style));
  add_style_url(other, image(other), `${services.url}/files/of_another_computer.png`);
  const record = { name: 'best', type: 'public', scale: 1, visible: true, position: { x: 0, y: 0 } } as const;
  project_doc_ops.cloud_variable.add_cloud_variable({ ...record, id: 'best', cvid: crypto.randomUUID() });
}

/**
 * Asks the server rather than the store, and gives pairs of work name and actor name in the order
 * of the server's list. The tests compare that order too, with a copy before its original.
 */
async function read_works() {
  const read = async (path: string) => (await user.request('GET', path)).json();
  const { items } = await read('/tavlon/r2/work/ide/list?published_status=3&version_no=1&offset=0&limit=9');
  return Promise.all(
    items.map(async ({ id, name }: { id: number; name: string }) => {
      // The first source URL is taken as the newest version; its content is loaded to read the
      // actor's name.
      const [newest] = (await read(`/tavlon/work/ide/load/${id}`)).source_urls;
      return [name, (await (await fetch(newest)).json()).theatre.actors[MASCOT].name];
    }),
  );
}

/**
 * A closed toast gives an empty list, which `flatMap` drops.
 */
const shown_toasts = () => get_state().toast_state.toasts.flatMap(({ closed, content }) => (closed ? [] : content));

type Kind = {
  request: SaveRequest;
  /** Whether the work is in the cloud already. */
  is_known: boolean;
  /** Each work with the name of its actor, as they are to be in the end; without one, the name that it has by then. */
  works: [work: string, actor?: string][];
};
const by_user = { show_toast_on_success: true };
const kinds: [name: string, Kind][] = [
  ['a new work', { request: by_user, is_known: false, works: [['New project']] }],
  ['a known work', { request: by_user, is_known: true, works: [['New project']] }],
  ['a work by the clock', { request: { is_timed_task: true }, is_known: true, works: [['New project']] }],
  [
    'a copy',
    {
      request: { ...by_user, is_save_as: true },
      is_known: true,
      works: [['New project-Copy'], ['New project', 'first']],
    },
  ],
];

/**
 * A new user starts without the works of earlier scenarios, and must be set before the first save
 * because the adapter needs the cookie. A known work is stored as 'first'; the change to 'second'
 * is then still unsaved. Toasts are removed so that later checks see only those of the save under
 * test.
 */
async function prepare({ is_known }: Kind) {
  user = services.add_user();
  open_new_project();
  rename('first');
  if (is_known) await save_to_cloud();
  rename('second');
  for (const { id } of get_state().toast_state.toasts) dispatch(remove_toast(id));
}

async function save_first(kind: Kind, plan?: typeof planned) {
  await prepare(kind);
  // Emptied after `prepare`, whose own save also sends requests, so that number 0 is the first
  // request of the save under test.
  sent = [];
  planned = plan;
  const work = await save_to_cloud(kind.request);
  // The plan ends with this save, so a retry meets no planned fault.
  planned = undefined;
  return work;
}

/** As the dialog of the failure does, if there is one. */
function retry() {
  // Read before the dialog is closed, since its settings hold the request to repeat, such as that
  // for a copy. Without a dialog the spread adds nothing and this is an ordinary save by the user.
  const { display, setting } = get_state().dialog_state;
  dispatch(close_dialog({ dialog_type: 'save_fail' }));
  return save_to_cloud({ ...(display.save_fail && setting.save_fail_dialog_setting), ...by_user });
}

test.each(kinds)(
  'whichever request fails while %s is saved, a retry leaves it there once, in its newest form',
  async (_, kind) => {
    // A run without faults, which lists the requests that this kind of save makes.
    await save_first(kind);
    const wrong: unknown[] = [];
    // `save_first` puts a new array in `sent`, so this loop keeps walking the list of the first
    // run.
    for (const [request, path] of sent.entries()) {
      // What was stored without an answer may be all there is to store.
      const last_names = path.endsWith('/r2/work') ? ['second', 'third'] : ['third'];
      // With four faults, a request for a version takes eight rounds, and another request four.
      for (const fault of Object.keys(faults) as Fault[])
        for (const last_name of last_names) {
          const is_saved = Boolean(await save_first(kind, { request, fault }));
          // Taken before the retry, which closes the dialog and may bring messages of its own.
          const { dialog_state, snackbar_state } = get_state();
          const is_told = dialog_state.display.save_fail || snackbar_state.snackbars.length + shown_toasts().length > 0;
          // With 'second' the project stays as the failed save had it; with 'third' there is newer
          // work to store.
          rename(last_name);
          await retry();
          // Late requests arrive after the retry and must not displace what it stored. `splice(0)`
          // also empties the list for the next round, and a refusal by the server is ignored.
          for (const deliver of late.splice(0)) await deliver().catch(() => {});
          const outcome = {
            is_told: is_saved || is_told,
            toasts: shown_toasts(),
            is_failure_shown: get_state().dialog_state.display.save_fail,
            works: await read_works(),
          };
          // Fills in the names left open: for a copy and 'third' this gives the copy with 'third'
          // and the original with 'first'.
          const works = kind.works.map(([name, actor = last_name]) => [name, actor]);
          const expected = { is_told: true, toasts: ['project/save_success'], is_failure_shown: undefined, works };
          // Mismatches are gathered instead of asserted one by one, so a failing run lists each
          // combination that went wrong.
          if (!isDeepStrictEqual(outcome, expected)) wrong.push({ path, fault, last_name, ...outcome });
        }
    }
    expect(wrong).toEqual([]);
  },
);

const kind_of = (name: string) => kinds.find(([one]) => one === name)?.[1] as Kind;

/** Which of the requests makes the work, or a version of it. */
async function find_store(kind: Kind) {
  // A complete save in a scenario of its own. The number holds for a later save that sends the
  // same requests in the same order.
  await save_first(kind);
  return sent.findIndex((path) => path.endsWith('/r2/work'));
}

test('a copy without an answer is made once, though the clock saves the original meanwhile', async () => {
  const copy = kind_of('a copy');
  await save_first(copy, { request: await find_store(copy), fault: 'loses its answer' });
  // The copy is stored as 'second' by now, but its answer was lost. The clock then saves the
  // original, also as 'second'.
  await save_to_cloud({ is_timed_task: true });
  // The failed copy must still be on offer, because `retry` takes its settings from this dialog.
  expect(get_state().dialog_state.display.save_fail).toBe(true);
  rename('third');
  await retry();
  expect(await read_works()).toEqual([
    ['New project-Copy', 'third'],
    ['New project', 'second'],
  ]);
});

test.each<Fault | undefined>([undefined, 'is lost', 'loses its answer'])(
  'the user hears of another window that has saved the work; the request that takes its place: %s',
  async (fault) => {
    // This also leaves a saved work open, which the rest of the test goes on with.
    const request = await find_store(kind_of('a known work'));
    const work_id = Number(get_state().project_state.work_id);
    // The other window's version is an empty object without any actors, so `read_works` would
    // throw if it were still the newest at the end.
    await user.save_work({ work_id, name: 'New project', work_url: await user.upload('{}') });
    rename('third');
    sent = [];
    planned = fault && { request, fault };
    await save_to_cloud();
    planned = undefined;
    if (fault) await retry();
    expect(shown_toasts()).toContain('save_snackbar/saved_elsewhere');
    expect(await read_works()).toEqual([['New project', 'third']]);
  },
);

const bad_gateway = () =>
  new AxiosError('', 'ERR_BAD_RESPONSE', undefined, undefined, { status: 502 } as AxiosResponse);

test.each(kinds)(
  '%s is saved once in the end, though the server fails over its first version each time',
  async (_, kind) => {
    // In the first round the server stores each struck version and only the answer is bad; in the
    // second the versions are held back.
    for (const is_stored of [true, false]) {
      await prepare(kind);
      const on_their_way: Deliver[] = [];
      version_fault = {
        async happens(deliver) {
          if (is_stored) await deliver();
          else on_their_way.push(deliver);
          throw bad_gateway();
        },
      };
      expect(await save_to_cloud(kind.request)).toBeUndefined();
      // The fault is still in force, so sending the same version URL again would fail again.
      await retry();
      version_fault = undefined;
      // Errors are not caught here, so a late version that the server refuses fails the test.
      for (const deliver of on_their_way) await deliver();
      expect(shown_toasts()).toEqual(['project/save_success']);
      // Nothing is renamed after `prepare`, so open names are 'second': a copy gives 'second' and
      // then 'first'.
      const saved = (await read_works()).map(([, actor]) => actor);
      expect(saved).toEqual(kind.works.map(([, actor = 'second']) => actor));
    }
  },
);

// The two flags say whether the version reaches the server before the work is deleted, and whether
// a timed save has failed just before.
test.each([
  ['before it has arrived', false, false],
  ['before its answer has', true, false],
  ['before that of the clock has arrived, which comes again', false, true],
  ['before the answer to that of the clock, which comes again', true, true],
])('a shared work that is deleted during a save, %s, goes on as a new one', async (_, has_arrived, by_clock) => {
  await save_first(kind_of('a known work'));
  const { work_id } = get_state().project_state;
  await user.request('POST', `/coll/tavlon/${work_id}`);
  // The server was told of the sharing by the request above; the open project has to know of it
  // too.
  dispatch(action_set_project_state({ is_coll_work: true }));
  rename('third');
  if (by_clock) {
    // The version of the clock never arrives, which leaves the save by the user to bring the work
    // there.
    version_fault = { happens: faults['is lost'] };
    await save_to_cloud({ is_timed_task: true });
  }
  version_fault = {
    async happens(deliver) {
      // Cleared at once, so only one version is struck and those that follow are delivered.
      version_fault = undefined;
      const answer = has_arrived && (await deliver());
      await user.request('DELETE', `/tavlon/common/work/${work_id}/temporarily`);
      // Called while the save is still waiting for the answer to its version.
      if (has_arrived) keep_deleted_work();
      // If nothing was delivered before, the version goes out now and meets a deleted work.
      return answer || deliver();
    },
  };
  const saved = await save_to_cloud(by_user);
  const { project_state } = get_state();
  expect(saved?.work_id).toBe(project_state.work_id);
  // The work goes on under a new id and is no longer shared; the list below must hold it alone.
  expect(project_state.work_id).not.toBe(work_id);
  expect(project_state.is_coll_work).toBe(false);
  expect(shown_toasts()).toEqual(expect.arrayContaining(['save_snackbar/work_deleted', 'project/save_success']));
  expect(shown_toasts()).not.toContain('save_snackbar/saved_elsewhere');
  expect(await read_works()).toEqual([['New project', 'third']]);
});
