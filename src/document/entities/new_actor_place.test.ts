/*
 * Checks that repeated placing keeps actors on the stage, feeding each result back into the next
 * document.
 */
import { expect, test } from 'vitest';
import type { ActorRecord, ProjectDocument } from '../project_document.ts';
import { free_shift, new_actor_place } from './new_actor_place.ts';

test('many copies of an actor at the lower edge stay on the stage, and none hides another', () => {
  const tree = { x: 0, y: -330, scene: 'wood' } as ActorRecord;
  const actors = [tree];
  for (const _ of Array(12)) {
    const doc = {
      size: { width: 1280, height: 720 },
      theatre: { actors: { ...actors } },
    } as unknown as ProjectDocument;
    // At y -330, a shift of 20 gives -350 and fits; 40 would give -370, below -360, so later
    // copies go up to the left from -20.
    const shift = free_shift('wood', [tree], doc);
    actors.push({ ...tree, x: tree.x + shift, y: tree.y - shift });
  }
  expect(new Set(actors.map(({ x }) => x)).size).toBe(13);
  expect(Math.min(...actors.map(({ y }) => y))).toBeGreaterThanOrEqual(-360);
});

test('images as wide as the stage stay on it, however many there are', () => {
  const size = { width: 600, height: 900 };
  const actors: ActorRecord[] = [];
  for (const _ of Array(20)) {
    const doc = { size, theatre: { actors: { ...actors } } } as unknown as ProjectDocument;
    actors.push({ ...new_actor_place('wood', { width: 1200, height: 1600 }, doc), scene: 'wood' } as ActorRecord);
  }
  // Scale 50 makes the image 600 by 800, which leaves no room sideways and 50 up or down: 2 * 50 -
  // 100 is 0.
  expect(Math.max(...actors.flatMap(({ x, y }) => [Math.abs(x), 2 * Math.abs(y) - 100]))).toBe(0);
});
