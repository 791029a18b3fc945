import { expect, test } from 'vitest';
import { get_new_operation_service } from './service_bus.ts';

test('work runs when its key is announced, once if it asked so', () => {
  const service = get_new_operation_service();
  const done: string[] = [];
  const add = (name: string) => ({ callback: () => void done.push(name) });
  service.subscribe('new_variable', add('a'), { once: true });
  service.subscribe('new_variable', add('b'), { once: true });
  service.dispatch('new_audio');
  service.dispatch('new_variable');
  service.dispatch('new_variable');
  expect(done).toEqual(['a', 'b']);
  expect(service.has_subscription()).toBe(false);

  service.subscribe('new_audio', add('c'));
  service.dispatch_all();
  service.dispatch_all();
  service.unsubscribe('new_audio');
  service.dispatch_all();
  expect(done).toEqual(['a', 'b', 'c', 'c']);
});

test('work that is asked for while other work runs waits for the next announcement', () => {
  const service = get_new_operation_service();
  const done: string[] = [];
  const again = () => void done.push('second');
  service.subscribe(
    'k',
    { callback: () => service.subscribe('k', { callback: again }, { once: true }) },
    { once: true },
  );
  service.dispatch('k');
  expect(done).toEqual([]);
  service.dispatch('k');
  expect(done).toEqual(['second']);
});
