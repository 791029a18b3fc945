import { EventEmitter } from 'node:events';
import { expect, onTestFinished, test, vi } from 'vitest';
import { AckCode } from '#coll';
import { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { open_project } from '#document/testing/open_project.ts';
import { type CollCallbacks, CollConnection, type CollSocket } from './coll_connection.ts';

function connect() {
  const server = new EventEmitter();
  const socket = Object.assign(new EventEmitter(), {
    io: Object.assign(new EventEmitter(), { opts: {}, engine: { close: vi.fn() } }),
  });
  const emit = vi.spyOn(socket, 'emit').mockReturnValue(true);
  socket.on = (name, listener) => {
    server.on(name, listener);
    return socket;
  };
  const store = new ProjectDocAdapter();
  const nothing = () => {};
  const callbacks = new Proxy({} as CollCallbacks, { get: () => nothing });
  const connection = new CollConnection('1', () => socket as unknown as CollSocket, store, callbacks);
  return { server, socket, emit, store, connection };
}

test.each([true, false])('a friend is quicker to share a saved copy, which the user has edited: %s', (is_edited) => {
  const { server, store, connection } = connect();
  server.emit('join_ack', { code: AckCode.NoDocument });
  store.createDocFromTPX(open_project(), true);
  if (is_edited) connection.submit({ ops: [['project_name', { r: true, i: 'Mine' }]] });
  connection.updateServerDoc();
  server.emit('set_doc_ack', { code: AckCode.Reload });
  expect(connection.has_unsent_edits).toBe(is_edited);
});

test.each([true, false])('a connection counts as lost unless an edit gets its answer: %s', async (is_answered) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { server, socket, emit, store, connection } = connect();
  store.createDocFromTPX(open_project(), true);
  server.emit('join_ack', { code: AckCode.Ok, data: { revision: 0, doc: store.getDoc() } });
  connection.has_opened(connection.open() ?? null);
  connection.submit({ ops: [['project_name', { r: true, i: 'Mine' }]] });
  await vi.advanceTimersByTimeAsync(0);
  expect(emit).toHaveBeenCalledWith('operation', expect.anything());
  if (is_answered) server.emit('operation_ack', { code: AckCode.Ok, revision: 1, op: [] });
  vi.advanceTimersByTime(60_000);
  expect(socket.io.engine.close).toHaveBeenCalledTimes(is_answered ? 0 : 1);
});
