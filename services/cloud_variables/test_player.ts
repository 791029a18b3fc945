import { io } from 'socket.io-client';
import { CV_TYPE_DICT } from '#cloud_data';

/** One variable of each type, whose cvid is its name. */
export const TEST_VARIABLES = [
  { cvid: 'total', name: 'total', type: CV_TYPE_DICT.public },
  { cvid: 'best', name: 'best', type: CV_TYPE_DICT.private },
  { cvid: 'names', name: 'names', type: CV_TYPE_DICT.public_list },
];

/** A user who has asked to join a work on the bare socket, without the editor. */
export async function test_player(url: string, user: { headers: Record<string, string> }, work_id: number) {
  const options = { path: '/cloudstorage', transports: ['websocket'], forceNew: true, reconnection: false };
  const socket = io(url, { ...options, extraHeaders: user.headers });
  const next = <T>(event: string) => new Promise<T>((done) => socket.once(event, done));

  /** Gives the service's answer to an event. */
  function ask<T>(event: string, payload: unknown, answer = `${event}_done`) {
    socket.emit(event, payload);
    return next<T>(answer);
  }

  async function values() {
    const list = await ask<{ cvid: string; value: unknown }[]>('list_variables', {});
    return Object.fromEntries(list.map(({ cvid, value }) => [cvid, value]));
  }

  /** Sends an update as a run does, and resolves when it is confirmed. */
  const update = (event: string, payload: unknown, mark: { run_id: string; number: number }) =>
    socket.emitWithAck(event, payload, mark);

  const joined = ask<{ connect_state: number }>('join', work_id, 'connect_done');
  const answer = await Promise.race([joined, next<string>('error')]);
  return { answer, ask, update, next, values, [Symbol.dispose]: () => void socket.disconnect() };
}
