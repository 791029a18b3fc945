import { expect, test } from 'vitest';
import { json_file } from './json_file.ts';

test('a file written in parts holds the same text as one written at once', async () => {
  const actors = { 'a"b': { name: '猫 🐈'.repeat(30_000), styles: [undefined, {}] }, gone: undefined, empty: {} };
  const project = { id: undefined, theatre: { actors, timer: null, scenes: {} }, order: [1, 2], version: 0, name: '' };
  expect(await (await json_file(project)).text()).toBe(JSON.stringify(project));
});
