import { expect, test } from 'vitest';
import type { ActorRecord, ProjectDocument } from '../project_document.ts';
import { free_shift } from './new_actor_place.ts';

test('many copies of an actor at the lower edge stay on the stage, and none hides another', () => {
  const tree = { x: 0, y: -330, scene: 'wood' } as ActorRecord;
  const actors = [tree];
  for (const _ of Array(12)) {
    const doc = {
      size: { width: 1280, height: 720 },
      theatre: { actors: { ...actors } },
    } as unknown as ProjectDocument;
    const shift = free_shift('wood', [tree], doc);
    actors.push({ ...tree, x: tree.x + shift, y: tree.y - shift });
  }
  expect(new Set(actors.map(({ x }) => x)).size).toBe(13);
  expect(Math.min(...actors.map(({ y }) => y))).toBeGreaterThanOrEqual(-360);
});
