import { EventEmitter } from 'node:events';
import { expect, test } from 'vitest';
import { AckCode } from '#coll';
import { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { open_project } from '#document/testing/open_project.ts';
import { type CollCallbacks, CollConnection, type CollSocket } from './coll_connection.ts';

test.each([true, false])('a friend is quicker to share a saved copy, which the user has edited: %s', (is_edited) => {
  const server = new EventEmitter();
  const socket = Object.assign(new EventEmitter(), { io: Object.assign(new EventEmitter(), { opts: {} }) });
  socket.emit = () => true;
  socket.on = (name, listener) => {
    server.on(name, listener);
    return socket;
  };
  const store = new ProjectDocAdapter();
  const nothing = () => {};
  const callbacks = new Proxy({} as CollCallbacks, { get: () => nothing });
  const connection = new CollConnection('1', () => socket as unknown as CollSocket, store, callbacks);
  server.emit('join_ack', { code: AckCode.NoDocument });
  store.createDocFromTPX(open_project(), true);
  if (is_edited) connection.submit({ ops: [['project_name', { r: true, i: 'Mine' }]] });
  connection.updateServerDoc();
  server.emit('set_doc_ack', { code: AckCode.Reload });
  expect(connection.has_unsent_edits).toBe(is_edited);
});
