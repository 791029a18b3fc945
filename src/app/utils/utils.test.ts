import { expect, test, vi } from 'vitest';
import { classify_project_files, split_file_name } from './files.ts';
import { load_once } from './load_once.ts';
import { nearest_value } from './numbers.ts';
import { create_task_queue } from './task_queue.ts';
import { format_mm_ss, list_to_texts, parse_numeric_text, read_typed } from './texts.ts';
import { time_since } from './time_since.ts';
import { is_data_url, is_url, make_data_url } from './urls.ts';
import { compare_versions } from './versions.ts';

test.each([
  ['4.11.15', '4.11', undefined, 1],
  ['4.11', '4.11.0', undefined, -1],
  ['4.11', '4.11.0', { zero_extend: true }, 0],
  ['4.9', '4.10', undefined, -1],
  ['4.a', '4.1', undefined, undefined],
  ['1b', '1a', { lexicographical: true }, 1],
])('version %s against %s, %o: %s', (a, b, options, result) => {
  expect(compare_versions(a, b, options)).toBe(result);
});

test.each([
  ['in the last two minutes', '2026-05-02T12:00:00', '2026-05-02T11:58:30', [0, 2, 0]],
  ['yesterday', '2026-05-02T00:30:00', '2026-05-01T23:30:00', [1, 0, 1]],
  ['long ago', '2026-05-02T12:00:00', '2026-04-22T12:00:00', [240, 0, 3]],
  ['in the future', '2026-05-02T12:00:00', '2026-05-02T12:00:01', [0, 0, 0]],
])('a time %s', (_name, now, then, expected) => {
  vi.setSystemTime(now);
  expect(Object.values(time_since(Date.parse(then)))).toEqual([expected[1], expected[0], expected[2]]);
  vi.useRealTimers();
});

test.each([
  [125, '02:05'],
  [59.6, '01:00'],
  [6000, '100:00'],
  [-1, ''],
])('%d seconds read "%s"', (seconds, text) => {
  expect(format_mm_ss(seconds)).toBe(text);
});

test.each([
  ['12.5', 12.5],
  ['0x10', '0x10'],
  [' ', ' '],
  ['Infinity', 'Infinity'],
  ['a1', 'a1'],
  [true, true],
])('%o as a number is %o', (value, result) => {
  expect(parse_numeric_text(value)).toBe(result);
});

test.each([
  ['－１２．５', -12.5],
  ['１２月', '１２月'],
  ['10²', '10²'],
  ['　', '　'],
])('"%s" typed where a number may stand is %o', (typed, value) => {
  expect(read_typed(typed, parse_numeric_text)).toBe(value);
});

test.each([
  [5, [1, 4, 6, 9], 4],
  [5, [9], 9],
  [-2, [0, -3], -3],
])('nearest to %d of %j is %d', (target, values, nearest) => {
  expect(nearest_value(target, values)).toBe(nearest);
});

test('lists inside a list are written out, one that contains itself is not', () => {
  const endless = { list: [] as unknown[] };
  endless.list.push(1, endless);
  expect(list_to_texts([1, { list: [2, ['a']] }, endless], '[...]')).toEqual([1, '[2,[a]]', '[...]']);
});

test('dropped files are told apart by their last ending', () => {
  const files = ['old.tpx', 'GAME.TPX4', 'hero.tpxp4', 'a.png', 'game.tpxp.png'].map((name) => new File([], name));
  const { tpx_file, tpxp_file, non_tpx_files } = classify_project_files(files);
  expect([tpx_file?.name, tpxp_file.length, non_tpx_files.length]).toEqual(['GAME.TPX4', 1, 2]);
  expect(split_file_name('my.hero.tpx4')).toEqual({ file_name: 'my.hero', file_type: 'tpx4' });
  expect(split_file_name('v1.0 (2)')).toEqual({ file_name: 'v1.0 (2)' });
});

test('only whole web URLs are URLs, and only long texts are data', () => {
  const texts = ['https://a.example/b?c', 'ftp://a.example', 'a.example', 'javascript:alert(1)', 'https://', 'data:x'];
  expect(texts.filter(is_url)).toEqual(['https://a.example/b?c', 'ftp://a.example']);
  expect([100, 101].map((length) => is_data_url('data:'.padEnd(length)))).toEqual([false, true]);
});

test('SVG has a name of its own in data URLs', () => {
  expect(make_data_url('QQ==', 'image', 'svg')).toBe('data:image/svg+xml;base64,QQ==');
  expect(make_data_url('QQ==', 'audio', 'mp3')).toBe('data:audio/mp3;base64,QQ==');
});

test('tasks run one after another, also behind one that fails', async () => {
  const in_turn = create_task_queue();
  const log: string[] = [];
  const slow = in_turn(async () => {
    await vi.waitFor(() => expect(log).toEqual(['queued']));
    log.push('slow');
    throw new Error('Failed');
  });
  const next = in_turn(() => log.push('next'));
  log.push('queued');
  await expect(slow).rejects.toThrow('Failed');
  expect(await next).toBe(3);
  expect(log).toEqual(['queued', 'slow', 'next']);
});

test('what is asked for twice is loaded once, and again after a failure', async () => {
  const load = vi.fn(async (name: string) => `${name}!`).mockRejectedValueOnce(new Error('Offline'));
  const get = load_once(load);
  await expect(Promise.allSettled([get('a'), get('a')])).resolves.toMatchObject([{ status: 'rejected' }, {}]);
  expect(await Promise.all([get('a'), get('a'), get('b')])).toEqual(['a!', 'a!', 'b!']);
  expect(load.mock.calls).toEqual([['a'], ['a'], ['b']]);
});
