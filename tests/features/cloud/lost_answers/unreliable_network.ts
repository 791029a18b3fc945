/*
 * Gives the tests of lost answers a user, a project and a network that fails on demand, with the
 * program's own save code running against local test services. Requests pass first through
 * `over_the_network`, which numbers them and applies `network.planned`, and then through
 * `with_version_fault`, which applies `network.version_fault` to one version. `prepare` sets up a
 * scenario and must come before a save; `save_first` does so and saves under a plan, and `retry`
 * repeats the save as the user would. `test_each_request` joins these into a trial of each request
 * with each fault.
 */
import './without_a_page.ts';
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
import type { SaveRequest } from '#document/save_request.ts';
import { MASCOT, open_project } from '#document/testing/open_project.ts';
import { image } from '#document/testing/page_images.ts';
import { cloud_save_hooks } from '#features/cloud/save/cloud_save_hooks.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { sync_after_save } from '#features/cloud_variables/edit_cloud_variables.ts';
import { local_config } from '../../../../services/local_config.ts';
import { start_test_services, type TestServices } from '../../../../services/testing.ts';

const { dispatch, get_state } = app_store;
let services: TestServices;
/**
 * Importers see the current value of this variable, so after `prepare` they get the new user.
 */
export let user: ReturnType<TestServices['add_user']>;

export type Deliver = () => Promise<AxiosResponse>;
/**
 * Carries no response, as when axios gets no answer.
 */
const network_error = () => new AxiosError('', 'ERR_NETWORK');

/** What may happen to a request. One that is late arrives when all is over. */
export const faults = {
  // Nothing is delivered, so a retry has to do the whole request again.
  async 'is lost'() {
    throw network_error();
  },
  // The error is that of a lost request although the server has acted, so a blind repeat could
  // store things twice.
  async 'loses its answer'(deliver: Deliver) {
    await deliver();
    throw network_error();
  },
  // Held in `late` until the retry is over, so the old request arrives after the newer one.
  async 'is late'(deliver: Deliver) {
    late.push(deliver);
    throw new AxiosError('', 'ETIMEDOUT');
  },
  // Only the status is changed: the server has carried out the request, and the body is still its
  // real answer.
  async 'is answered with an error'(deliver: Deliver) {
    const response = { ...(await deliver()), status: 502 };
    throw new AxiosError('', 'ERR_BAD_RESPONSE', response.config, undefined, response);
  },
};
export type Fault = keyof typeof faults;

const late: Deliver[] = [];
type VersionFault = { url?: string; happens(deliver: Deliver): Promise<AxiosResponse> };

/**
 * An object rather than separate variables, because a module can't assign to a variable that it
 * imports, while it can set the fields of an object.
 */
export const network: {
  sent: string[];
  planned?: { request: number; fault: Fault };
  /** What happens to the next version that is sent, as often as it comes. */
  version_fault?: VersionFault;
} = { sent: [] };

async function over_the_network(name: string, deliver: Deliver) {
  // The index of the name just added: 0 for the first request after `sent` was emptied.
  const number = network.sent.push(name) - 1;
  return network.planned?.request === number ? faults[network.planned.fault](deliver) : deliver();
}

async function with_version_fault({ data, url }: InternalAxiosRequestConfig, deliver: Deliver) {
  if (!network.version_fault || !url?.endsWith('/r2/work')) return deliver();
  const { work_url } = JSON.parse(data);
  // Remembers the first version that comes, so repeats of it are struck as well and versions with
  // other URLs pass.
  network.version_fault.url ??= work_url;
  return network.version_fault.url === work_url ? network.version_fault.happens(deliver) : deliver();
}

// Runs before the tests of a file that imports this module. The services must be up before the
// rest, which uses their URL.
beforeAll(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Nothing here cuts the power.
  services = await start_test_services([], ({ db }) => db.exec('pragma synchronous = off'));
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('location', new URL(services.url));
  vi.stubGlobal('history', { replaceState() {} });
  vi.stubGlobal('navigator', { userAgent: '', onLine: true });
  const config = local_config(readFileSync('resources/client_config.json', 'utf8'), services.url);
  await load_client_config(config as ClientConfig);
  // Kept before the replacements below, which pass the requests on to these two.
  const [send, { fetch }] = [axios.getAdapter('http'), globalThis];
  axios.defaults.adapter = (config: InternalAxiosRequestConfig) => {
    // Set at the time of sending, so a request delivered after a change of user keeps its own
    // cookie.
    config.headers.set('cookie', user.headers.cookie);
    // Drops the changing end of these paths, so the names in `sent` depend only on the kind of
    // request.
    const path = new URL(config.url ?? '').pathname.replace(/(putb64|sync)\/.*/, '$1');
    return over_the_network(`${config.method} ${path}`, () => with_version_fault(config, () => send(config)));
  };
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) =>
    init?.method === 'HEAD' ? over_the_network('head', () => fetch(url, init) as never) : fetch(url, init),
  );
  // With this hook the cloud variables are synchronised as part of a save, so those requests can
  // fail too.
  cloud_save_hooks.add({ cloud_variables: { saved: sync_after_save } });
  dispatch(action_set_user_info_state({ is_login: true }));
  return () => services[Symbol.asyncDispose]();
});

/**
 * The actor's name tells the saved states apart when the stored file is read back.
 */
export const rename = (name: string) => project_doc_ops.actor.set_actor_props(MASCOT, { name });

/** A project with something for each request that a save may need. */
function open_new_project() {
  // Clears what the last scenario left in the module-wide project and style registry.
  close_project();
  remove_style_urls();
  set_project_info(new_project_info({ project_name: 'Game' }));
  open_project();
  const [style = '', other = ''] = Object.keys(open_document().theatre.styles);
  add_style_url(style, image(style));
  add_style_url(other, image(other), `${services.url}/files/of_another_computer.png`);
  // The variable gets a new `cvid` each time, so scenarios don't share one.
  const record = { name: 'best', type: 'public', scale: 1, visible: true, position: { x: 0, y: 0 } } as const;
  project_doc_ops.cloud_variable.add_cloud_variable({ ...record, id: 'best', cvid: crypto.randomUUID() });
}

/**
 * Reads the server's own list and files, so the result doesn't depend on what the client believes.
 * The order of the list is kept, and the list is limited to nine works.
 */
export async function read_works() {
  const read = async (path: string) => (await user.request('GET', path)).json();
  const { items } = await read('/tavlon/r2/work/ide/list?published_status=3&version_no=1&offset=0&limit=9');
  return Promise.all(
    items.map(async ({ id, name }: { id: number; name: string }) => {
      const [newest] = (await read(`/tavlon/work/ide/load/${id}`)).source_urls;
      return [name, (await (await fetch(newest)).json()).theatre.actors[MASCOT].name];
    }),
  );
}

export const shown_toasts = () =>
  get_state().toast_state.toasts.flatMap(({ closed, content }) => (closed ? [] : content));

export type Kind = {
  request: SaveRequest;
  /** Whether the work is in the cloud already. */
  is_known: boolean;
  /** Each work with the name of its actor, as they are to be in the end; without one, the name that it has by then. */
  works: [work: string, actor?: string][];
};
export const by_user = { show_toast_on_success: true };
export const kinds: [name: string, Kind][] = [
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
 * Ends with 'second' unsaved, over a stored 'first' if the work is to be known. The toasts of the
 * first save are removed so that they don't count as messages of the next.
 */
export async function prepare({ is_known }: Kind) {
  user = services.add_user();
  open_new_project();
  rename('first');
  if (is_known) await save_to_cloud();
  rename('second');
  for (const { id } of get_state().toast_state.toasts) dispatch(remove_toast(id));
}

/**
 * Gives the result of the save, which is empty when it failed. The list is emptied after
 * `prepare`, so the plan's number counts from the save itself.
 */
export async function save_first(kind: Kind, plan?: typeof network.planned) {
  await prepare(kind);
  network.sent = [];
  network.planned = plan;
  const work = await save_to_cloud(kind.request);
  network.planned = undefined;
  return work;
}

/** As the dialog of the failure does, if there is one. */
export function retry() {
  // The settings are taken before the dialog closes. `by_user` is spread last, so even a retry of
  // a timed save reports its success.
  const { display, setting } = get_state().dialog_state;
  dispatch(close_dialog({ dialog_type: 'save_fail' }));
  return save_to_cloud({ ...(display.save_fail && setting.save_fail_dialog_setting), ...by_user });
}

/**
 * A name that is not in `kinds` gives undefined despite the cast, and `prepare` then throws.
 */
export const kind_of = (name: string) => kinds.find(([one]) => one === name)?.[1] as Kind;

/** Saves in one of these ways, as often as there are requests and ways for each to fail. */
export function test_each_request(...names: string[]) {
  // Registers the tests when it is called, so a test file has to call it at its top level.
  test.each(names)(
    'whichever request fails while %s is saved, a retry leaves it there once, in its newest form',
    async (name) => {
      const kind = kind_of(name);
      // Finds the requests of this kind of save without any fault.
      await save_first(kind);
      const wrong: unknown[] = [];
      // Walks the array of that first run; the saves below put new arrays in `network.sent`.
      for (const [request, path] of network.sent.entries()) {
        // What was stored without an answer may be all there is to store.
        const last_names = path.endsWith('/r2/work') ? ['second', 'third'] : ['third'];
        for (const fault of Object.keys(faults) as Fault[])
          for (const last_name of last_names) {
            // A save may get over the fault by itself; then the user needs no message of a
            // failure.
            const is_saved = Boolean(await save_first(kind, { request, fault }));
            const { dialog_state, snackbar_state } = get_state();
            const is_told =
              dialog_state.display.save_fail || snackbar_state.snackbars.length + shown_toasts().length > 0;
            // Keeping 'second' tests a retry with nothing new to store, which must still end in
            // one work and a success message.
            rename(last_name);
            await retry();
            // Delivered only after the retry. The server may refuse them, which is fine as long as
            // the stored works stay right.
            for (const deliver of late.splice(0)) await deliver().catch(() => {});
            const outcome = {
              is_told: is_saved || is_told,
              toasts: shown_toasts(),
              is_failure_shown: get_state().dialog_state.display.save_fail,
              works: await read_works(),
            };
            const works = kind.works.map(([name, actor = last_name]) => [name, actor]);
            // Exactly one open toast, that of success, and no failure dialog; the strict
            // comparison would not accept `false` for `undefined`.
            const expected = { is_told: true, toasts: ['project/save_success'], is_failure_shown: undefined, works };
            // Collected with path, fault and name, so one run shows which combinations fail.
            if (!isDeepStrictEqual(outcome, expected)) wrong.push({ path, fault, last_name, ...outcome });
          }
      }
      expect(wrong).toEqual([]);
    },
  );
}
