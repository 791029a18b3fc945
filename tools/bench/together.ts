// How soon an edit shows at a co-editor, what a presence change costs in a full work, and what the services take; and
// whether edits survive a bad network in runs that no test has seen.
import { spawnSync } from 'node:child_process';
import { randomInt, randomUUID } from 'node:crypto';
import { chromium, type Page } from 'playwright-core';
import { AckCode, Force, type OperationAck } from '#coll';
import sample from '../../services/jumping_velmora.json' with { type: 'json' };
import { start_test_services } from '../../services/testing.ts';
import { join_bare } from '../../tests/features/realtime/bare_socket.ts';
import { open_as, sees_people } from '../../tests/features/realtime/editors.ts';
import { make_team, type User } from '../../tests/features/realtime/team.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { median, tell } from './report.ts';

const ROUNDS = 40;
const OPERATIONS = 2000;
const RANDOM_RUNS = 500;

/** The sample with this many copies of its actor. */
function project_with(count: number, blocks_each = 0) {
  const [actor] = Object.values(sample.theatre.actors);
  const [scene] = Object.values(sample.theatre.scenes);
  if (!actor || !scene) throw new Error('The sample is empty.');
  const [block] = Object.values(actor.block_data_json.blocks);
  const blocks = Object.fromEntries(
    Array.from({ length: blocks_each }, (_, n) => [`b${n}`, { ...block, id: `b${n}` }]),
  );
  const block_data_json = { blocks, connections: {}, comments: {} };
  const actors = Array.from({ length: count }, (_, n) => ({
    ...actor,
    id: randomUUID(),
    name: `Actor ${n}`,
    block_data_json,
  }));
  const groups = actors.map(({ id }) => ({
    id: randomUUID(),
    name: '',
    is_group: false,
    actors: [id],
    scene: scene.id,
  }));
  const by_id = (records: { id: string }[]) => Object.fromEntries(records.map((record) => [record.id, record]));
  const scenes = by_id([Object.assign({}, scene, { group_order: groups.map(({ id }) => id) })]);
  const theatre = { ...sample.theatre, scenes, actors: by_id(actors), groups: by_id(groups) };
  return { doc: { ...sample, theatre }, actor_ids: actors.map(({ id }) => id) };
}

/** From the edit in one window until the other window's properties panel has the value. */
async function measure_edit(a: Page, b: Page) {
  const times: number[] = [];
  for (let x = 1; x <= ROUNDS; x++) {
    const shown = await b.evaluateHandle((wanted) => {
      const field = document.querySelector('input[aria-label=x]') as HTMLInputElement;
      const time = new Promise<number>((done) => {
        const watch = new MutationObserver(() => {
          if (field.value !== wanted) return;
          watch.disconnect();
          done(Date.now());
        });
        watch.observe(field, { attributes: true });
      });
      return { time };
    }, String(x));
    const start = await a.evaluate((i) => {
      const now = Date.now();
      const [id = ''] = Object.keys(ot_adapter.getDoc()?.theatre.actors ?? {});
      ot_adapter.applyOpFromIDE([['theatre', 'actors', id, 'x', { r: true, i }]]);
      return now;
    }, x);
    times.push((await shown.evaluate(({ time }) => time)) - start);
  }
  return median(times);
}

/** The page's time for one relayed move to another actor, until the mark is laid out there. */
const measure_presence = (page: Page, user_id: number, actor_ids: string[]) =>
  page.evaluate(
    async ([user, ids]) => {
      const times: number[] = [];
      for (const id of ids) {
        await new Promise(requestAnimationFrame);
        const start = performance.now();
        ot_adapter.applyOpFromServer([['extra', 'user_state', user, { r: true, i: { current_entity: id } }]], user);
        await Promise.resolve();
        if (!document.querySelector(`[data-entity-id="${id}"] .coll-roadblock`)?.getBoundingClientRect())
          throw new Error('The mark is not there.');
        times.push(performance.now() - start);
      }
      return times;
    },
    [String(user_id), actor_ids] as const,
  );

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
/** tsx wraps the functions that are sent to the page in `__name`. */
const open_editor = (user: User, path: string) =>
  open_as(browser, user, path, (page) => page.addInitScript('globalThis.__name = (f) => f'));
try {
  const pair = await make_team(services, sample, 1);
  const a = await open_editor(pair.author, `#${pair.work_id}`);
  await sees_people(a, 1);
  const b = await open_editor(pair.friends[0] as User, `#${pair.work_id}`);
  await sees_people(b, 2);
  tell('together', 'an edit shows at a co-editor', await measure_edit(a, b));
  await Promise.all([a.close(), b.close()]);

  const { doc, actor_ids } = project_with(200);
  const { work_id, author, friends } = await make_team(services, doc, 9);
  const page = await open_editor(author, `#${work_id}`);
  await sees_people(page, 1);
  for (const [n, { id, headers }] of friends.entries()) {
    const { joined, send } = await join_bare(services.url, work_id, headers);
    const op = [[['extra', 'user_state', String(id), { i: { current_entity: actor_ids[n + 1] } }]]];
    await send('operation', { revision: joined.data?.revision, op });
  }
  await page
    .locator('.coll-roadblock')
    .nth(friends.length - 1)
    .waitFor();
  const times = await measure_presence(page, friends[0]?.id ?? 0, actor_ids.slice(20, 20 + ROUNDS));
  tell('together', 'a presence change, 10 people, 200 actors', median(times));
} finally {
  await browser.close();
}

const { doc, actor_ids } = project_with(40, 1000);
const { work_id, author } = await make_team(services, {}, 0);
const { send, socket } = await join_bare(services.url, work_id, author.headers);
await send('set_doc', { doc, force: Force.No });
const start = performance.now();
for (let revision = 0; revision < OPERATIONS; revision++) {
  const id = actor_ids[revision % actor_ids.length];
  const move = ['theatre', 'actors', id, 'block_data_json', 'blocks', 'b7', 'location', { r: true, i: [revision, 0] }];
  const { code } = await send<OperationAck>('operation', { revision, op: [[move]], lock: [{ type: 'ws', id }] });
  if (code !== AckCode.Ok) throw new Error(`The operation was refused: ${code}`);
}
tell('together', 'a synced operation, 40,000 blocks', (performance.now() - start) / OPERATIONS);
socket.close();

const runs = ['node_modules/vitest/vitest.mjs', 'run', '--project', 'unit', 'tests/features/realtime/convergence'];
const random = { SEED: String(randomInt(1e6)), RUNS: String(RANDOM_RUNS), STEPS: '300' };
const env = { ...process.env, ...random };
const { stdout } = spawnSync(process.execPath, [...runs, '--reporter=json'], { env, encoding: 'utf8', maxBuffer: 1e9 });
const { testResults }: { testResults: { assertionResults: { status: string; title: string }[] }[] } =
  JSON.parse(stdout);
const failures = testResults
  .flatMap(({ assertionResults }) => assertionResults)
  .filter(({ status }) => status === 'failed');
for (const { title } of failures) console.error(title);
tell('together', 'random runs that lost an edit', failures.length, `of ${RANDOM_RUNS}`);
