import { io } from 'socket.io-client';
import { SOCKET_PATH } from '#coll';

/** Joins a work without the editor's client, and keeps what it hears. */
export async function join_bare(url: string, work_id: number, headers: Record<string, string> = {}) {
  const socket = io(url, {
    path: SOCKET_PATH,
    transports: ['websocket'],
    forceNew: true,
    reconnection: false,
    extraHeaders: headers,
    query: { work_id },
  });
  const heard: [event: string, payload: unknown][] = [];
  socket.onAny((event, payload) => heard.push([event, payload]));
  const closed = new Promise((done) => socket.on('disconnect', done));
  /** Gives the acknowledgement. */
  const send = <Answer = { code: number }>(event: string, message: unknown) =>
    new Promise<Answer>((answer) => socket.once(`${event}_ack`, answer).emit(event, message));
  const joined = await send<{ code: number; data?: { revision: number; doc?: object } }>('join', work_id);
  return { socket, heard, closed, send, joined };
}
