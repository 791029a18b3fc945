// @vitest-environment page
import { beforeAll, expect, test } from 'vitest';
import { open_project } from '#document/testing/open_project.ts';
import { runtime_wiring } from '#runtime/runtime_wiring.ts';
import { games } from './games.ts';
import { play, type Sprites } from './play.ts';

beforeAll(() => {
  open_project();
  runtime_wiring();
});

const turned = (sprites: Sprites) => Object.fromEntries(Object.entries(sprites).toReversed());

test.each(games)('%s, whichever sprite comes first', (_, counts, ...scenes) => {
  expect(play(scenes, Object.keys(counts))).toEqual(counts);
  expect(play(scenes.map(turned), Object.keys(counts))).toEqual(counts);
});
