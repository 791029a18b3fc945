import { expect, test } from 'vitest';
import { get_select_workspace_service } from './service_bus.ts';

const service = get_select_workspace_service();

test('work runs with each announcement until it is taken back, or once if it asked so', () => {
  const done: string[] = [];
  const add = (name: string) => ({ callback: () => void done.push(name) });
  service.subscribe('jump', add('a'), { once: true });
  service.subscribe('jump', add('b'), { once: true });
  service.subscribe('follow', add('c'));
  service.dispatch_all();
  service.dispatch_all();
  service.unsubscribe('follow');
  service.dispatch_all();
  expect(done).toEqual(['a', 'b', 'c', 'c']);
});

test('work that is asked for while other work runs waits for the next announcement', () => {
  const done: string[] = [];
  const again = () => void done.push('second');
  service.subscribe(
    'k',
    { callback: () => service.subscribe('k', { callback: again }, { once: true }) },
    { once: true },
  );
  service.dispatch_all();
  expect(done).toEqual([]);
  service.dispatch_all();
  expect(done).toEqual(['second']);
});

test('work under one key does not run for another', () => {
  const done: string[] = [];
  for (const key of ['variable', 'sound'])
    service.subscribe(key, { callback: () => void done.push(key) }, { once: true });
  service.dispatch('sound');
  service.dispatch('sound');
  expect(done).toEqual(['sound']);
});
