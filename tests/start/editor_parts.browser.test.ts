/*
 * Compares the names of the parts supplied in the running editor with the keys of `idle_parts`,
 * both sorted because their order does not matter.
 */
import { expect, test } from 'vitest';
import { idle_parts } from '#document/testing/idle_parts.ts';
import { open_editor } from '../support/editor.ts';

declare const __TAVLON_TEST__: { get_supplied_parts(): string[] };

test('every part is supplied after start-up', async () => {
  await using opened = await open_editor();
  const supplied = await opened.page.evaluate(() => __TAVLON_TEST__.get_supplied_parts());
  expect(supplied.toSorted()).toEqual(Object.keys(idle_parts).toSorted());
});
