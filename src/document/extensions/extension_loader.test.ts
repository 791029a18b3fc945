import { expect, test, vi } from 'vitest';
import { extensions, init_extension_module, init_extensions_for_toolbox } from './extension_loader.ts';

test('a package starts once for all its switches, and again after a failure', async () => {
  const start = vi.fn(async () => {});
  start.mockRejectedValueOnce(new Error('offline'));
  extensions.add({ physics: { switches: ['physics', 'physics2'], start } });
  await expect(init_extensions_for_toolbox({ physics: true, physics2: true })).rejects.toThrow('offline');
  await Promise.all([init_extension_module('physics'), init_extensions_for_toolbox({ physics: true, physics2: true })]);
  await init_extension_module('physics');
  expect(start).toHaveBeenCalledTimes(2);
});

test('the phone controller stops when it is switched off, and starts again', async () => {
  const [start, stop] = [vi.fn(async () => {}), vi.fn()];
  extensions.add({ mobile_control: { switches: ['mobile_control'], start, stop } });
  for (const mobile_control of [false, true, true, false, true]) await init_extensions_for_toolbox({ mobile_control });
  expect([start.mock.calls.length, stop.mock.calls.length]).toEqual([2, 1]);
});

test('an unknown package is an error', () => expect(init_extension_module('typo')).rejects.toThrow('not registered'));
