// @vitest-environment page
import { expect, test } from 'vitest';
import './pointer_kind.ts';

const point = (name: string, pointerType: string, buttons: number) =>
  window.dispatchEvent(new PointerEvent(name, { pointerType, buttons }));

test.each([
  ['only touches is like a finger', 1, 'touch'],
  ['hovers before it presses is a pen', 0, 'pen'],
])('a pen that %s', (_, buttons, kind) => {
  point('pointermove', 'mouse', 0);
  point('pointermove', 'pen', buttons);
  point('pointerdown', 'pen', 1);
  expect(document.documentElement.dataset.pointer).toBe(kind);
});
