import { expect, test } from 'vitest';
import { consistent_theatre } from './consistent_theatre.ts';

type Lists = Record<string, string[]>;

/** Groups whose names begin with a capital are real ones. Actors and groups name the moon as their scene. */
function theatre(orders: Lists, groups: Lists, actors: string[], scenes_order = Object.keys(orders)) {
  const is_group = (id: string) => id < 'a';
  const styles = { styles: [] as string[], current_style_id: '' };
  const all = <V>(ids: string[], record: (id: string) => V) => Object.fromEntries(ids.map((id) => [id, record(id)]));
  return {
    scenes_order,
    scenes: all(Object.keys(orders), (id) => ({ group_order: orders[id] ?? [], ...styles })),
    groups: all(Object.keys(groups), (id) => ({ actors: groups[id] ?? [], scene: 'moon', is_group: is_group(id) })),
    actors: all(actors, () => ({ scene: 'moon', ...styles })),
    styles: {},
  };
}

test.each([
  [
    'lists what is gone',
    theatre({ moon: ['g', 'lost'] }, { g: ['cat', 'lost'] }, ['cat'], ['moon', 'lost']),
    ['g:cat'],
  ],
  ['lists things twice', theatre({ moon: ['g', 'g'] }, { g: ['cat', 'cat'] }, ['cat'], ['moon', 'moon']), ['g:cat']],
  ['lacks a scene in the order', theatre({ moon: ['g'] }, { g: ['cat'] }, ['cat'], []), ['g:cat']],
  [
    'has an actor in two groups',
    theatre({ moon: ['g', 'Pets'] }, { g: ['cat'], Pets: ['cat'] }, ['cat']),
    ['Pets:cat'],
  ],
  ['has lost the actor of a group', theatre({ moon: ['g', 'Pets'] }, { g: ['cat'], Pets: ['cat'] }, []), ['Pets:']],
  ['lists a group nowhere', theatre({ moon: ['g'] }, { g: ['cat'], h: ['dog'] }, ['cat', 'dog']), ['h:dog', 'g:cat']],
  [
    'has actors in no group',
    theatre({ moon: ['g'] }, { g: ['cat'] }, ['dog', 'cow', 'cat']),
    [':dog', ':cow', 'g:cat'],
  ],
  ['has lost their scene', theatre({ sun: [] }, { g: ['cat'] }, ['cat', 'dog']), ['g:cat', ':dog']],
  ['lists a group in two scenes', theatre({ sun: ['g'], moon: ['g'] }, { g: ['cat'] }, ['cat']), ['g:cat']],
])('a theatre that %s is repaired once, by everybody alike', (_, broken, shown) => {
  const sound = consistent_theatre(broken);
  const groups: Record<string, { actors: string[]; scene: string }> = sound.groups;
  expect(sound.scenes_order).toEqual(Object.keys(broken.scenes));
  const listed = Object.entries(sound.scenes).flatMap(([scene, { group_order }]) =>
    group_order.map((id) => ({ id, scene })),
  );
  expect(listed.map(({ id }) => `${id in broken.groups ? id : ''}:${groups[id]?.actors}`)).toEqual(shown);
  for (const { id, scene } of listed) {
    expect(groups[id]?.scene).toBe(scene);
    for (const actor of groups[id]?.actors ?? []) expect(sound.actors[actor]?.scene).toBe(scene);
  }
  expect(Object.keys(groups)).toHaveLength(listed.length);
  expect(consistent_theatre(sound)).toBe(sound);
  expect(consistent_theatre(broken)).toEqual(sound);
});

test('actors and scenes list each style once, and none that is gone, and wear one of them', () => {
  const { scenes, actors, ...others } = theatre({ moon: ['g'] }, { g: ['cat'] }, ['cat']);
  const styles = ['red', 'lost', 'blue', 'red'];
  const sound = consistent_theatre({
    ...others,
    scenes: { moon: { group_order: ['g'], styles, current_style_id: 'blue' } },
    actors: { cat: { scene: 'moon', styles, current_style_id: 'lost' } },
    styles: { red: {}, blue: {} },
  });
  expect([sound.scenes.moon, sound.actors.cat]).toMatchObject([
    { styles: ['red', 'blue'], current_style_id: 'blue' },
    { styles: ['red', 'blue'], current_style_id: 'red' },
  ]);
});
