import type { JSONOpList } from 'ot-json1';
import { expect, test, vi } from 'vitest';
import { Force, workspace_of } from '#coll';
import { apply_ops, insert, remove, set } from '#document/edit/doc_ops.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { open_document } from '#document/open_document.ts';
import { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { open_project } from '#document/testing/open_project.ts';
import { random_edits, random_numbers } from '#document/testing/random_edits.ts';
import { CollConnection } from '#features/realtime/connection/coll_connection.ts';
import { block as blank_block } from '#files/load/record_defaults.ts';
import { start_test_services } from '../../../services/testing.ts';
import { bad_network } from './bad_network.ts';
import { join_bare } from './bare_socket.ts';
import { make_team, type User } from './team.ts';

const STEPS = 1200;
/** A seed always gives the same run. After a change to the exchange, try many others. */
const seed = Number(process.env.SEED ?? 1);
const random = random_numbers(seed);
const pick = <T>(items: T[]) => items[random(items.length)] as T;
const network = bad_network();

/** The editor's document store and connection, without a page. */
function start_client(url: string, work_id: number, user: User) {
  const adapter = new ProjectDocAdapter();
  const socket_options = { extraHeaders: user.headers, autoConnect: false, reconnection: false };
  const nothing = () => {};
  const rejoin = () => {
    client.must_rejoin = true;
    client.sent = [];
  };
  const client = {
    user,
    adapter,
    is_running: false,
    must_rejoin: false,
    /** What the network holds back until it gives up or goes on. */
    stalled: [] as ('send' | 'receive')[],
    /** Marks that it has written into the document. Only a refusal may lose those that are not acknowledged. */
    sent: [] as string[],
    acknowledged: [] as string[],
    failures: [] as unknown[],
    locks: [] as string[],
  };
  const connection: CollConnection = new CollConnection({ url, work_id: String(work_id), socket_options }, adapter, {
    is_busy: () => client.is_running,
    onJoinSuccess() {
      client.must_rejoin = false;
      const merge = connection.merge();
      connection.send(merge);
      // This store has no effects, so that it can follow anything.
      adapter.can_follow = () => true;
      if (connection.catch_up(merge)) return;
      adapter.createDocFromTPX(merge.doc, true);
      connection.start();
    },
    onLocks(locks) {
      client.locks = locks.map(({ id }) => id);
      if (!connection.has_unsent_edits) client.acknowledged.push(...client.sent.splice(0));
    },
    onClientApplyOpError: (error) => client.failures.push(String(error)),
    onServerApplyOpError: rejoin,
    onTooFarBehind: rejoin,
    onJoinError: nothing,
    onReady: nothing,
    onDocReplaced: nothing,
    onRestoredMeanwhile: nothing,
    onScriptsReplaced: nothing,
    onDisconnect: nothing,
    onReconnectAttempt: nothing,
    onUploadError: nothing,
  });
  adapter.observe({
    // Most block edits are made in the workspace, under its lock; rewritten references are not.
    edited: (list) => {
      const ops = list.filter((op): op is JSONOpList => Boolean(op));
      connection.submit({ ops, lock: random(5) > 0 ? ops.map(workspace_of).find(Boolean) : undefined });
    },
    replaced: nothing,
  });
  return Object.assign(client, { connection, link: network.link(connection.socket) });
}

/** Few entities and few ids, so that the clients meet. */
function edit_blocks() {
  const { scenes, actors } = open_document().theatre;
  const entity = pick([...Object.values(scenes).slice(0, 1), ...Object.values(actors).slice(0, 2)]);
  const id = `block ${random(4)}`;
  const path = ['theatre', get_entity_kind(entity.id), entity.id, 'block_data_json', 'blocks', id];
  if (!entity.block_data_json.blocks[id]) apply_ops(insert(path, { ...blank_block(), id, type: 'self_go_forward' }));
  else apply_ops(random(3) ? set([...path, 'fields', 'NUM'], random(99)) : remove(path));
}

test(`three clients on a bad network end with the server's document, and no edit is lost (SEED=${seed})`, async () => {
  using log = vi.spyOn(console, 'error').mockImplementation(() => {});
  await using services = await start_test_services([]);
  const { work_id, author, friends } = await make_team(services, {}, 3);
  const [observer, ...editors] = [author, ...friends];
  open_project();
  const uploader = await join_bare(services.url, work_id, observer.headers);
  await uploader.send('set_doc', { doc: { ...open_document(), toolbox_order: [] }, force: Force.No });
  uploader.socket.close();
  const clients = editors.map((user) => start_client(services.url, work_id, user));
  using _clients = {
    [Symbol.dispose]() {
      for (const { connection } of clients) connection.close();
    },
  };

  async function deliver(client: (typeof clients)[number]) {
    if (client.must_rejoin) await client.link.cut();
    for (const way of ['send', 'receive'] as const) if (!client.stalled.includes(way)) await client.link[way]();
    expect(client.failures).toEqual([]);
  }
  async function deliver_all() {
    for (const client of clients) client.stalled = [];
    // Whoever runs their program joins again when it stops.
    const is_waiting = ({ link, connection, is_running }: (typeof clients)[number]) =>
      !link.is_idle || !(connection.is_started || is_running);
    do for (const client of clients) await deliver(client);
    while (clients.some(is_waiting));
  }
  async function restart() {
    await Promise.all([network.all_cut_off(), services.restart()]);
  }

  // The editor's own operations work on the page's one store: it is lent to each client in turn.
  let editing: ProjectDocAdapter;
  project_doc_adapter.observe({ edited: (ops) => editing.applyOpFromIDE(ops), replaced() {} });
  const edit_something = random_edits(seed);
  for (let step = 0; step < STEPS; step++) {
    if (step % 100 === 0) await deliver_all();
    const client = pick(clients);
    const { connection, adapter, user } = client;
    editing = adapter;
    project_doc_adapter.setDoc(adapter.getDoc());
    const dice = random(100);
    if (step % 400 === 350) await restart();
    // It and another have each deleted one of the last two: the server refuses, and it joins again.
    else if (Object.keys(open_document().theatre.scenes).length === 0) client.is_running = false;
    else if (dice < 3) {
      // A stall is noticed late, or ends by itself.
      if (client.stalled.length === 0) client.stalled = pick([['send'], ['receive'], ['send', 'receive']]);
      else if (random(3)) await client.link.cut();
    } else if (dice < 4) client.stalled = [];
    else if (dice < 5) client.is_running = !client.is_running && random(2) === 0;
    else if (dice < 15) connection.release_lock(pick(client.locks) ?? '');
    else if (dice < 20) apply_ops(set(['extra', 'user_state', String(user.id)], { current_entity: String(step) }));
    else if (dice < 30) {
      if (!client.must_rejoin) client.sent.push(`mark ${step}`);
      // In a list, one that arrives twice shows.
      apply_ops(insert(['toolbox_order', 0], `mark ${step}`));
    } else if (dice < 55) edit_blocks();
    else edit_something();
    connection.applyBufferOperation();
    for (let passing = random(6); passing > 0; passing--) await deliver(pick(clients));
  }
  for (const client of clients) {
    client.is_running = false;
    client.connection.applyBufferOperation();
  }

  const lasting = (doc?: object | null) => JSON.parse(JSON.stringify({ ...doc, extra: undefined }));
  async function server_doc() {
    const { joined, socket } = await join_bare(services.url, work_id, observer.headers);
    socket.close();
    return lasting(joined.data?.doc);
  }
  await deliver_all();
  const on_server = await server_doc();
  for (const { adapter, connection } of clients) {
    expect(connection.has_unsent_edits).toBe(false);
    expect(lasting(adapter.getDoc())).toEqual(on_server);
  }
  await restart();
  expect(await server_doc()).toEqual(on_server);
  const marks = clients.flatMap((client) => [...client.acknowledged, ...client.sent]);
  expect(marks).not.toEqual([]);
  expect(on_server.toolbox_order).toEqual(expect.arrayContaining(marks));
  expect(new Set(on_server.toolbox_order).size).toBe(on_server.toolbox_order.length);
  // Two may each delete one of the last two scenes; anything else that is refused has drifted apart.
  const refusals = log.mock.calls.filter(([what]) => what === 'Operations were refused:');
  expect(refusals.filter(([, why]) => !why.includes('no first scene'))).toEqual([]);
}, 240_000);
