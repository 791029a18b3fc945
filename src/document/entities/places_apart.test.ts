/*
 * Plays two people adding actors at once: `before` is the common start, `mine` and `theirs` are
 * what each made of it. The operations are checked and, in the table, applied to the joined
 * document.
 */
import { expect, test } from 'vitest';
import type { ActorRecord, ProjectDocument } from '../project_document.ts';
import { places_apart } from './places_apart.ts';

type Places = Record<string, [x: number, y: number, scene?: string]>;

function stage(places: Places) {
  const actors = Object.entries(places).map(([id, [x, y, scene = 'moon']]) => [id, { id, x, y, scene } as ActorRecord]);
  return { size: { width: 620, height: 900 }, theatre: { actors: Object.fromEntries(actors) } } as ProjectDocument;
}

// In the second case the cat goes to -180, 0; the cow then finds that taken as well and goes on to
// the row at y -200.
test.each<[string, Places, Places, Places, string[]]>([
  ['both add one in the middle', {}, { cat: [0, 0] }, { dog: [0, 0] }, ['cat']],
  ['both add two', {}, { cat: [0, 0], cow: [180, 0] }, { dog: [0, 0], owl: [180, 0] }, ['cat', 'cow']],
  ['they add them in different scenes', {}, { cat: [0, 0] }, { dog: [0, 0, 'sun'] }, []],
  ['the friend lays theirs on an old one', { cat: [0, 0] }, { cat: [0, 0] }, { cat: [0, 0], dog: [0, 0] }, []],
])('when %s, the own ones make room', (_, before, mine, theirs, expected) => {
  const joined = stage({ ...theirs, ...mine });
  const ops = places_apart(stage(before), stage(mine), joined);
  // A moved actor yields two operations, one for each axis, so its id comes twice.
  expect([...new Set(ops.map(([, , id]) => id))]).toEqual(expected);
  for (const [, , id, axis, change] of ops)
    Object.assign(joined.theatre.actors[id as string] ?? {}, { [axis as string]: (change as { i: number }).i });
  const places = Object.values(joined.theatre.actors).map(({ x, y, scene }) => `${x} ${y} ${scene}`);
  // In the last case the dog stays on the cat, which is not new, so places may coincide there.
  if (expected.length > 0) expect(new Set(places).size).toBe(places.length);
});

test('a copy stays beside the one of a friend, who has copied the same at the same moment', () => {
  const before: Places = { cat: [200, 100] };
  const mine: Places = { ...before, copy: [220, 80] };
  const joined = stage({ ...mine, theirs: [220, 80] });
  // The cat lies 20 to the left and 20 below the copy, so shifts of 0 and -20 are taken and 20 is
  // the first free one.
  const place = places_apart(stage(before), stage(mine), joined).map(([, , , axis, change]) => [axis, change]);
  expect(place).toEqual([
    ['x', { r: 220, i: 240 }],
    ['y', { r: 80, i: 60 }],
  ]);
});
