import { expect, test, vi } from 'vitest';
import { Network } from '../network/network.ts';
import { to_network_text } from '../network/network_json.ts';
import { lab_functions } from './lab_functions.ts';
import { fetch_table, get_ai_models, get_saved_ai_models, set_ai_lab } from './model_registry.ts';

/** Older files hold random weights for a model that has never been trained. */
const net = to_network_text(Network.untrained([1, 2]));

const saved = (id: string, data_url?: string) => ({
  model_state: { id, model_name: 'Model', model_type: 1, features: ['size'], classifications: ['1', 'b'], net },
  data_url,
});

test("a project's models replace those before, under names of their own, and what is no model is left out", async () => {
  await set_ai_lab({ old: saved('old') });
  await set_ai_lab({ a: saved('a'), b: saved('b'), broken: { model_state: 5 } });
  expect(get_ai_models().map(({ id, record }) => [id, record.model_state.model_name])).toEqual([
    ['a', 'Model'],
    ['b', 'Model(1)'],
  ]);
});

test('a table that cannot be fetched keeps its URL until it can', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const fetch = vi.fn(async () => Response.json([[[4]]])).mockRejectedValueOnce(new Error('offline'));
  vi.stubGlobal('fetch', fetch);
  await set_ai_lab({ a: saved('a', 'https://example.com/table') });
  expect(get_saved_ai_models().a).toMatchObject({ data_url: 'https://example.com/table' });
  expect(get_saved_ai_models().a).not.toHaveProperty('data_state');
  await Promise.all(get_ai_models().map(fetch_table));
  expect(get_saved_ai_models().a?.data_state?.data[0]).toEqual([[4], [''], [''], [''], ['']]);
});

test('a row that a program has added is saved with its table', async () => {
  await set_ai_lab({ a: saved('a') });
  const before = JSON.stringify(get_saved_ai_models());
  lab_functions.ai_lab_add_data?.({ MODEL: 'Model', CLASS: 'b', LAYER0: 77 }, '', '', undefined as never);
  const { a } = get_saved_ai_models();
  expect(a?.data_state?.data).toEqual([Array(5).fill(['']), [[77], [''], [''], [''], ['']]]);
  expect(JSON.stringify({ a })).not.toBe(before);
});

test('a table that stands in the project itself is read without a request', async () => {
  await set_ai_lab({ a: { ...saved('a', 'https://example.com/table'), data_state: { data: [[[4]]] } } });
  expect(get_saved_ai_models().a?.data_state?.data[0]?.[0]).toEqual([4]);
});

test.each([
  ['ai_lab_predict_classification', { MODEL: 'Gone', LAYER0: 1 }, ''],
  ['ai_lab_predict_confidence', { MODEL: 'Gone', LAYER0: 1 }, 0],
  ['ai_lab_predict_classification', { MODEL: 'Model', LAYER0: '1' }, Number.NaN],
  ['ai_lab_predict_classification', { MODEL: 'Model', LAYER0: 1 }, ''],
  ['ai_lab_classify', { CLASS: '12' }, 12],
])('%s of %o gives %o', async (type, args, value) => {
  await set_ai_lab({ a: saved('a') });
  expect(lab_functions[type]?.(args, '', '', undefined as never)).toBe(value);
});
