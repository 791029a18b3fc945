import { expect, test } from 'vitest';
import { one_at_a_time } from './one_at_a_time.ts';
import { close_project } from './project_info.ts';

test('a second click waits for nothing that belongs to a project left behind', async () => {
  const ends: (() => void)[] = [];
  const click = one_at_a_time(() => new Promise<void>((end) => ends.push(end)));
  void click();
  void click();
  expect(ends).toHaveLength(1);
  close_project();
  const second = click();
  expect(ends).toHaveLength(2);
  ends[0]?.();
  await Promise.resolve();
  void click();
  expect(ends).toHaveLength(2);
  ends[1]?.();
  await second;
  void click();
  expect(ends).toHaveLength(3);
});
