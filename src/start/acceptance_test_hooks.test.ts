// @vitest-environment page

import { expect, test, vi } from 'vitest';
import { type ClientConfig, load_client_config } from '#app/config/client_config.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { init_acceptance_test_hooks } from './acceptance_test_hooks.ts';

vi.mock('#runtime/vorn_instance.ts', () => ({ get_vorn: vi.fn() }));

test('a harness learns that a project is done from its variable DONE, else from the idle program', async () => {
  await load_client_config({ debug: 'true' } as ClientConfig);
  let value = 0;
  let on_idle = () => {};
  const sub = (listener: () => void) => {
    on_idle = listener;
  };
  vi.mocked(get_vorn).mockReturnValue({
    get_event_bus: () => ({ runtime_manager: { idle: { immediate: { sub } } } }),
    get_runtime_manager: () => ({ get_global_variable: (id: string) => (id === 'v1' ? value : undefined) }),
  } as never);
  init_acceptance_test_hooks();
  const hooks = window as unknown as Record<string, () => unknown>;
  const is_done = () => hooks.acceptance_test_check_done?.();

  const document = vi.spyOn(project_doc_adapter, 'getDoc');
  document.mockReturnValue({ variables: { v1: { id: 'v1', name: 'DONE' } } } as never);
  on_idle();
  expect(is_done()).toBe(false);
  value = 1;
  expect(is_done()).toBe(true);
  expect(hooks.acceptance_test_get_result?.()).toEqual({ success: true });

  document.mockReturnValue({ variables: {} } as never);
  expect(is_done()).toBe(true);
  hooks.acceptance_test_reset?.();
  expect([is_done(), hooks.acceptance_test_get_result?.()]).toEqual([false, { success: false }]);
});
