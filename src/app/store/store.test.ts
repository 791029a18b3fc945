import { expect, test } from 'vitest';
import { ui_config_variants } from '#app/config/ui_config_variants.ts';
import type { backpack_state } from '#features/backpack/backpack_state.ts';
import { root_reducer_map } from '#start/root_reducer_map.ts';
import { deep_merge_payload } from './actions.ts';
import * as common from './common_state.ts';

test.each([
  [
    { list: [9], info: { b: 3 } },
    { list: [9], info: { a: 1, b: 3 }, other: {} },
  ],
  [{ info: undefined }, { list: [1, 2, 3], info: undefined, other: {} }],
  [{ info: { a: undefined } }, { list: [1, 2, 3], info: { a: 1, b: 2 }, other: {} }],
])('merging %o keeps what it does not name', (payload, merged) => {
  const state = { list: [1, 2, 3], info: { a: 1, b: 2 }, other: {} };
  const result = deep_merge_payload(state, { type: '', payload });
  expect(result).toEqual(merged);
  expect(result.other).toBe(state.other);
  expect(state.info).toEqual({ a: 1, b: 2 });
});

test('an embedding page changes single switches and keeps the order of the extensions', () => {
  const web = ui_config_variants.tavlon4 as NonNullable<typeof ui_config_variants.tavlon4>;
  const start = common.common_state(undefined, common.init_ui_config(web));
  const { ui_cfg } = common.common_state(
    start,
    common.set_ui_config({ save: false, extension_item: { video: false } }),
  );
  expect(ui_cfg).toEqual({ ...web, save: false, extension_item: { ...web.extension_item, video: false } });
  expect(Object.keys(ui_cfg?.extension_item ?? {})).toEqual(Object.keys(web.extension_item));
});

test('every slice starts by itself and leaves foreign actions alone', () => {
  for (const [name, reducer] of Object.entries(root_reducer_map())) {
    const state = (reducer as typeof backpack_state)(undefined, { type: 'start' });
    expect(state, name).toBeDefined();
    expect((reducer as typeof backpack_state)(state, { type: 'unknown' }), name).toBe(state);
  }
});
