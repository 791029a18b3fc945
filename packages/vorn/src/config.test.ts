import { expect, test } from 'vitest';
import { ConfigImpl } from './config.ts';
import { EventSender } from './events.ts';

test('a setting stays until it is named again, and each change is told once', () => {
  const config_updated = new EventSender<void>();
  let told = 0;
  config_updated.sub(() => told++);
  const config = new ConfigImpl(config_updated);
  config.set({
    user_debug_mode: true,
    per_entity_clone_limit: 512,
    legacy: { lists_get_value_allow_return_undefined: true },
  });
  config.set({ legacy: {}, opti_compiler: { pretty_print: true }, per_entity_clone_limit: undefined });
  expect(config.get()).toMatchObject({
    user_debug_mode: true,
    per_entity_clone_limit: 512,
    max_call_stack_size: 10000,
    legacy: { lists_get_value_allow_return_undefined: true },
    opti_compiler: { pretty_print: true },
  });
  expect(told).toBe(2);
});
