import { EventEmitter } from 'node:events';
import { afterEach, expect, test, vi } from 'vitest';
import { CloudVariableSocket } from './cloud_variable_socket.ts';

const { io } = vi.hoisted(() => ({ io: vi.fn() }));
vi.mock('socket.io-client', () => ({ io }));
afterEach(() => void vi.useRealTimers());

/** A socket whose service is played by the test. */
function connect() {
  vi.useFakeTimers();
  const service = new EventEmitter();
  const sent: unknown[][] = [];
  const confirmations: (() => void)[] = [];
  io.mockReturnValue({
    on: service.on.bind(service),
    emit(event: string, message?: unknown, _mark?: object, confirm = () => {}) {
      sent.push(message === undefined ? [event] : [event, message]);
      confirmations.push(confirm);
    },
    off: () => service.removeAllListeners() && { disconnect: () => sent.push(['disconnect']) },
  });
  const listeners = {
    on_join_success: vi.fn(),
    on_join_failed: vi.fn(),
    on_variable: vi.fn(),
    on_list_actions: vi.fn(),
    on_ranking: vi.fn(),
    on_status: vi.fn(),
  };
  const socket = new CloudVariableSocket({ host: '', work_id: '7', authorization_type: 1 }, listeners);
  function admit() {
    service.emit('connect');
    service.emit('connect_done', '{"connect_state":1}');
    service.emit('list_variables_done', '[{"cvid":"a","value":[1,null]}]');
    return sent.splice(0);
  }
  return { socket, queues: socket.queues, service, sent, confirmations, admit, ...listeners };
}

const inc = (value: number) => ({ action: 'inc', value }) as const;
const set = (value: number) => ({ action: 'set', value }) as const;

test.each([
  [[inc(1), inc(1), inc(1)], inc(3)],
  [[set(5), inc(2)], set(7)],
  [[inc(0.1), inc(0.2)], inc(0.3)],
  [[inc(2), set(5)], set(5)],
])('%j within 100 ms is sent once, as %j', (updates, merged) => {
  const { queues, sent, admit } = connect();
  admit();
  for (const update of updates) queues.queue_public_update('a', update);
  vi.advanceTimersByTime(300);
  expect(sent).toEqual([['update_vars', [{ cvid: 'a', ...merged, param_type: 'number' }]]]);
});

test('the change of a list is sent before that of a variable, which may tell of it', () => {
  const { queues, sent, admit } = connect();
  admit();
  queues.queue_list_action('b', 'id', { action: 'append', value: 1 });
  queues.queue_public_update('a', inc(1));
  vi.advanceTimersByTime(100);
  expect(sent.map(([event]) => event)).toEqual(['update_lists', 'update_vars']);
});

test('closing sends what is left first, with at most 60 actions of a list', () => {
  const { socket, queues, sent, admit } = connect();
  admit();
  for (let value = 1; value <= 61; value++) {
    queues.queue_private_update('a', value);
    queues.queue_list_action('b', 'id', { action: 'append', value });
  }
  socket.close_socket();
  expect(sent).toMatchObject([
    ['update_private_vars', [{ value: 61 }]],
    ['update_lists', { b: { length: 60 } }],
    ['disconnect'],
  ]);
  expect(vi.getTimerCount()).toBe(0);
});

test.each([
  ['sent', 0],
  ['counted', 100],
])('an echo does not take back what has not been %s yet', (_, time) => {
  const { queues, service, admit, confirmations, on_variable } = connect();
  admit();
  confirmations.at(-1)?.();
  queues.queue_public_update('a', inc(2));
  vi.advanceTimersByTime(time);
  service.emit('update_vars_done', [{ cvid: 'a', value: 10 }]);
  vi.advanceTimersByTime(100);
  confirmations.at(-1)?.();
  service.emit('update_vars_done', [{ cvid: 'a', value: 12 }]);
  expect(on_variable.mock.calls).toEqual([
    ['a', 12],
    ['a', 12],
  ]);
});

test('changes made while the connection is cut are sent after the next join, before the values are read', () => {
  const { queues, service, admit, on_status, on_join_success } = connect();
  admit();
  service.emit('disconnect');
  queues.queue_public_update('a', inc(1));
  vi.advanceTimersByTime(60_000);
  expect(admit().map(([event]) => event)).toEqual(['join', 'update_vars', 'list_variables']);
  expect(on_status.mock.calls).toEqual([['disconnect'], ['reconnect']]);
  expect(on_join_success).toHaveBeenLastCalledWith(new Map([['a', [1, Number.NaN]]]));
});

test.each([
  ['again after the next join', true, ['join', 'update_vars', 'list_variables']],
  ['no second time to a service that confirms nothing', false, ['join', 'list_variables']],
])('what was sent into a dead line is sent %s', (_, does_confirm, expected) => {
  const { queues, service, sent, admit, confirmations } = connect();
  admit();
  if (does_confirm) confirmations.at(-1)?.();
  queues.queue_public_update('a', inc(2));
  vi.advanceTimersByTime(100);
  sent.length = 0;
  service.emit('disconnect');
  expect(admit().map(([event]) => event)).toEqual(expected);
});

test.each<[string, (service: EventEmitter) => unknown]>([
  ['is not answered within 10 s', () => vi.advanceTimersByTime(10_000)],
  ['finds the work full', (service) => service.emit('connect_done', { connect_state: 2 })],
  ['is not allowed', (service) => service.emit('error', 'auth_error')],
])('a join that %s fails once, and closes the socket', (_how, happen) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { service, sent, on_join_failed } = connect();
  service.emit('connect');
  happen(service);
  expect(sent.at(-1)).toEqual(['disconnect']);
  vi.advanceTimersByTime(60_000);
  expect(on_join_failed).toHaveBeenCalledOnce();
});
