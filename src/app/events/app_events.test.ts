import { expect, test, vi } from 'vitest';
import { app_events } from './app_events.ts';

test('listeners hear an event in their order, once or until they leave, whatever another one does', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const heard: string[] = [];
  const always = (entry?: string) => heard.push(`always ${entry}`);
  app_events.once('save_success', (entry) => {
    heard.push(`once ${entry}`);
    throw new Error('listener');
  });
  app_events.on('save_success', always);
  app_events.emit('save_success', 'header');
  app_events.emit('save_success', 'auto');
  app_events.off('save_success', always);
  app_events.emit('save_success', 'late');
  expect(heard).toEqual(['once header', 'always header', 'always auto']);
  expect(log).toHaveBeenCalledOnce();
});
