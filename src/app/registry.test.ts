import { expect, test } from 'vitest';
import { create_registry } from './registry.ts';

test('a duplicate and an unknown id are errors', () => {
  const dialogs = create_registry<number>('dialog');
  dialogs.add({ about: 1 });
  expect(() => dialogs.add({ about: 2 })).toThrow('The dialog "about" is registered twice.');
  expect(dialogs.get('about')).toBe(1);
  expect(() => dialogs.get('constructor')).toThrow('not registered');
});

test('a listener sees earlier and later entries, each once', () => {
  const blocks = create_registry<number>('block');
  const seen: string[] = [];
  blocks.add({ early: 1 });
  blocks.each((id) => seen.push(id));
  blocks.add({ late: 2 });
  expect(seen).toEqual(['early', 'late']);
});
